/// <summary>The challenge: how far it goes, and how long a run of it is.</summary>
public static class ChallengeRules
{
    public const int Levels = 15;

    /// <summary>How many stages a run has, one after the other.</summary>
    public const int Stages = 4,
        FloorsOfStage = 10,
        Floors = Stages * FloorsOfStage;
}
