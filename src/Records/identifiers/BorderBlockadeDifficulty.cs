/// <summary>The difficulty of a raid. The server is sent the names.</summary>
public enum BorderBlockadeDifficulty
{
    Easy = 1,
    Normal = 2,
    Hard = 3,
    VeryHard = 4,
    Chaos = 5,
    Nightmare = 6,
}
