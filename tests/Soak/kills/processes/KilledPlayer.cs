/// <summary>A player whose game was killed again and again.</summary>
/// <param name="LostSaves">How often a change had vanished that was on the disk.</param>
/// <param name="SetAside">How many of his files were set aside, as broken or as refused for good.</param>
/// <param name="End">What the trial has found in the end.</param>
sealed record KilledPlayer<T>(int Kills, int Changes, int LostSaves, int SetAside, T End);
