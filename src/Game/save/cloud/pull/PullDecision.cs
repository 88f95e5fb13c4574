/// <summary>
/// What becomes of this device's save once the server has answered. Each decision has a class that says all of it, and
/// <see cref="PullFacts.Decide"/> chooses between them.
/// </summary>
public abstract class PullDecision
{
    /// <summary>
    /// Whether another save comes into the place of the one here. While that is played, it has to wait for the camp.
    /// </summary>
    public abstract bool Replaces(PulledSave pulled);

    /// <summary>
    /// Does it to the save here, maybe long after the answer. That is the one of <see cref="RunCheckpoints.ToKeep"/>:
    /// while the player is asked about his old run, he stands in a camp that isn't in the file.
    /// </summary>
    public abstract PullEnd Carry(PulledSave pulled);

    /// <summary>
    /// What the server gets in place of the other device's save if the game closes before <see cref="Carry"/>, or if
    /// that has to wait for long. Null if the other one must stay there, or if there is none.
    /// </summary>
    /// <param name="here">A copy of the save here, since that must not change by this.</param>
    public abstract GameSaveData? JoinForServer(PulledSave pulled, GameSaveData here);
}

/// <summary>What has come of it for those who have asked the server.</summary>
public enum PullEnd
{
    /// <summary>The save here stays.</summary>
    Kept,

    /// <summary>It stays, but the player has learnt or won something elsewhere that opens more of his camp.</summary>
    KeptWithNews,

    /// <summary>It stays, and has kept another device's save away.</summary>
    Skipped,

    /// <summary>The account's save is in place here, made from what the server has sent.</summary>
    Established,

    /// <summary>The player can't have the account that he wants.</summary>
    Refused,
}
