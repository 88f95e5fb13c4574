using System.Runtime;

GCSettings.LatencyMode = GCLatencyMode.SustainedLowLatency; // As in the real game.

// Plays and saves without a window and ends with one line of JSON.
return await Trials.Run(args);
