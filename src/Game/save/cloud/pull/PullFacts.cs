/// <summary>The facts that decide what becomes of this device's save once the server was asked.</summary>
/// <param name="HasNothingOfHis">
/// The save here is another player's (<see cref="PulledSave.IsStrangers"/>), or nobody's yet.
/// </param>
/// <param name="HasAnswer">The server has answered, and not with a text that can't be read as a save.</param>
/// <param name="HasText">The server has sent a save.</param>
/// <param name="HasProgress">The server knows the account, with or without a save.</param>
/// <param name="IsForced">The player has switched to this account, so its save counts more than the one here.</param>
/// <param name="HasRun">
/// A run is in progress here that hasn't gone on elsewhere. First lessons count only until he has had them elsewhere.
/// </param>
/// <param name="IsAsked">The player hasn't answered yet whether that run goes on.</param>
/// <param name="HasEndedHere">A run has ended here, and the other device has only passed on a copy of it.</param>
/// <param name="HasEndedThere">The run that is in progress here has ended on the other device.</param>
/// <param name="HasNewerRun">The same run came further on another device.</param>
/// <param name="PrefersCopy">
/// The server's save counts more than a run in progress here. Only others who build on this game ask for that.
/// </param>
/// <param name="IsFirstOfLink">The first start after a guest has got a login.</param>
public readonly record struct PullFacts(
    bool HasNothingOfHis,
    bool HasAnswer,
    bool HasText,
    bool HasProgress,
    bool IsForced,
    bool HasRun,
    bool IsAsked,
    bool HasEndedHere,
    bool HasEndedThere,
    bool HasNewerRun,
    bool PrefersCopy,
    bool IsFirstOfLink
)
{
    public PullDecision Decide()
    {
        if (HasNothingOfHis)
            return DecideForAnother();
        if (IsFirstOfLink && !IsForced)
            return new KeepLinked();
        if (HasText)
            return DecideBetweenSaves();
        if (!IsForced || !HasAnswer)
            return new KeepSave();
        return HasProgress ? new TakeProgress() : new RefuseEmpty();
    }

    PullDecision DecideForAnother()
    {
        if (HasText)
            return new MergeSaves();
        if (!HasAnswer)
            return new KeepStrangers();
        return IsForced && !HasProgress ? new RefuseEmpty() : new TakeProgress();
    }

    PullDecision DecideBetweenSaves()
    {
        if (!HasRun && !HasEndedHere || HasNewerRun || PrefersCopy || IsForced)
            return new MergeSaves();
        return HasEndedThere || IsAsked ? new SkipCopyForNow() : new SkipCopy();
    }
}
