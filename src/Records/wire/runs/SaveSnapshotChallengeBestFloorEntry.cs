/// <summary>How far the player came at one level of the challenge.</summary>
public sealed class SaveSnapshotChallengeBestFloorEntry
{
    public int challengeLevel;
    public int bestFloor1Based;
}
