import type { GamesId, PlotRecord } from '../api/records.ts';
import { type Plot, preparePlot } from '../models/plots.ts';

/** Creates a plot for tests. It is empty unless the record has an occupant. */
export const plotOf = (owner: GamesId, record: Partial<PlotRecord> = {}): Plot =>
  preparePlot(
    {},
    owner,
    {
      type: 'dirtPlot',
      land: { id: 1, icon: 'Soil' },
      occupant: { itemId: 0 },
      state: '',
      actions: {},
      details: {},
      ...record,
    },
    { s_crd: '0_0', plotType: 'sector' },
  );
