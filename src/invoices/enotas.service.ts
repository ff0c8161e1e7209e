import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { ENotas } from '#integrations/integration';

/** Whether a city hall ignores, accepts or requires a field. */
export const ENotasFieldRequirementEnum = { NaoUtiliza: 0, Opcional: 1, Obrigatorio: 2 } as const;
export type ENotasFieldRequirementEnum = (typeof ENotasFieldRequirementEnum)[keyof typeof ENotasFieldRequirementEnum];

/** How the agency signs in to the city hall's service. */
export const ENotasAuthTypeEnum = {
  Nenhuma: 0,
  Certificado: 1,
  UsuarioSenha: 2,
  Token: 3,
  FraseSecretaESenha: 4,
} as const;
export type ENotasAuthTypeEnum = (typeof ENotasAuthTypeEnum)[keyof typeof ENotasAuthTypeEnum];

/** The city hall's requirements for notas fiscais. The field names are the provider's. */
export interface PrefeituraCaracteristicas {
  nomeCidade: string;
  tipoAutenticacao: ENotasAuthTypeEnum;
  assinaturaDigital: ENotasFieldRequirementEnum;
  regimeEspecialTributacao: ENotasFieldRequirementEnum;
  codigoServicoMunicipal: ENotasFieldRequirementEnum;
  itemListaServicoLC116: ENotasFieldRequirementEnum;
  regimesEspecialTributacao: { codigo: string; nome: string }[];
  suportaCancelamento: boolean;
  helpDescricaoServico: string;
  helpItemListaServico: string;
  /** True from the local services, which invent the answer instead of asking the provider. */
  simulated: boolean;
}

export interface ENotasCity {
  db_id: string;
  name: string;
  fullname: string;
  administrative_area_level_1: string;
  /** The city's number in the national register (IBGE). */
  details: { codigonovo: string };
}

/** eNotas, the provider through which the agency issues notas fiscais. */
@Injectable({ providedIn: 'root' })
export class ENotasService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  enviarCertificado(file: File, password: string): Observable<ENotas['certificadoDigital']> {
    const form = new FormData();
    form.append('arquivo', file, file.name);
    form.append('senha', password);
    return this.#requests.new_postForm(`${this.#api.apiUrl()}/enotas/certificado-digital`, form);
  }

  obterPrefeituraCaracteristicas(code: string | number): Observable<PrefeituraCaracteristicas> {
    const address = `${this.#api.apiUrl()}/enotas/parametros/${encodeURIComponent(code)}`;
    return this.#requests.read<PrefeituraCaracteristicas>(address);
  }

  obterCidades(text: string): Observable<ENotasCity[]> {
    return this.#requests
      .new_get<{ cities: ENotasCity[] }>(`${this.#api.apiUrl()}/enotas/cidades`, queryPair('search_text', text))
      .pipe(map((reply) => reply.body.cities));
  }
}
