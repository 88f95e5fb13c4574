namespace Server;

/// <summary>What an account has reached on a board. More is better; of two equal ones the earlier.</summary>
/// <param name="First">
/// What counts. With the same, <paramref name="Second"/> decides: a time is told as a negative number.
/// </param>
/// <param name="AtMs">When it was reached, in milliseconds since 1970.</param>
/// <param name="Text">Whatever others are shown of it and of its player.</param>
public sealed record Score(string Account, long First, long Second, long AtMs, string Text);
