namespace OutGame.Backend;

/// <summary>One strike in a song: its lane, and when it was pressed and carried out, in seconds of the song.</summary>
public readonly record struct MoonFestivalInput(int direction, double time, double executionTime);
