/// <summary>What a song of the moon festival pays. The game shows it, and the server pays by it.</summary>
public static class SongReward
{
    public const int Base = 350,
        PerDifficulty = 50,
        Lost = 300,
        Difficulties = 5;

    /// <summary>The reward for a song that was played to its end.</summary>
    public static int Full(int difficulty) => Base + PerDifficulty * difficulty;

    /// <summary>The reward for a song that was lost on the way.</summary>
    /// <param name="part">How much of the song was played, from 0 to 1.</param>
    public static int ForPart(double part) => (int)(Lost * Math.Clamp(part, 0, 1));
}
