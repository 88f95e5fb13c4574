/// <summary>The best floor reached at one level of the classic challenge.</summary>
public sealed class ChallengeBestFloorSave
{
    public int challengeLevel;
    public int bestFloor1Based;
}
