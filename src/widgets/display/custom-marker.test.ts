import { customMarkerOf } from './custom-marker';

describe('a label on the map', () => {
  const layer = document.createElement('div');
  const heard: [object, string][] = [];
  let point: { x: number; y: number } | null = { x: 40, y: 90 };
  const Marker = customMarkerOf<string>({
    OverlayView: class {
      setMap(): void {}
      getPanes(): { overlayImage: HTMLElement } {
        return { overlayImage: layer };
      }
      getProjection(): { fromLatLngToDivPixel: () => typeof point } {
        return { fromLatLngToDivPixel: () => point };
      }
    },
    event: { trigger: (target, name) => heard.push([target, name]) },
  });

  it('stands above its place, passes clicks on and is drawn anew after its removal', () => {
    const marker = new Marker('here', {}, { value: '<b onclick="alert(1)">R$ 900 mil</b>' });
    marker.draw();
    const label = layer.querySelector<HTMLElement>('.custom_marker')!;
    // The top is 90 - 15 = 75, and the onclick attribute is gone from the markup.
    expect([label.style.left, label.style.top, label.innerHTML]).toEqual(['40px', '75px', '<b>R$ 900 mil</b>']);

    // Without a projected point the label keeps its last position.
    point = null;
    marker.draw();
    expect(label.style.left).toBe('40px');

    label.click();
    expect(heard).toEqual([[marker, 'click']]);

    marker.remove();
    expect(layer.childElementCount).toBe(0);
    // Removal forgets the label, so drawing has to make and attach a new one.
    marker.draw();
    expect(layer.childElementCount).toBe(1);
  });
});
