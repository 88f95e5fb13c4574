namespace OutGame.Backend;

/// <summary>One blow of a song: the lane, and the seconds of the song at which it was pressed and struck.</summary>
public readonly record struct MoonFestivalInput(int direction, double time, double executionTime);
