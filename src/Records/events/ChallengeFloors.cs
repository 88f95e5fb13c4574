/// <summary>How long a run of the challenge is: some stages, one after the other.</summary>
public static class ChallengeFloors
{
    public const int Stages = 4,
        OfStage = 10,
        OfRun = Stages * OfStage;
}
