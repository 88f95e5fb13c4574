/// <summary>What becomes of the save of this device once the server has answered.</summary>
public enum PullDecision
{
    /// <summary>The save of another device comes into the one of this device.</summary>
    Merge,

    /// <summary>There is no such save, but the server knows how far the player came.</summary>
    TakeProgress,

    /// <summary>Nobody has played in this account.</summary>
    BeginAnew,

    /// <summary>What is here is the newest.</summary>
    Keep,

    /// <summary>The run that is in progress here was played last.</summary>
    KeepRun,

    /// <summary>Only a login has come to it.</summary>
    KeepLinked,

    /// <summary>Nobody knows what the account has. Another player's save waits here meanwhile.</summary>
    Wait,

    /// <summary>The player wants an account back in which there is nothing.</summary>
    Refuse,
}

/// <summary>All that the decision depends on.</summary>
/// <param name="IsStranger">The save is another player's, or the account is new and nobody has played here.</param>
/// <param name="HasAnswer">A text that is no save is none.</param>
/// <param name="HasProgress">The server knows the account, with or without a save.</param>
/// <param name="IsForced">The player has come from another account and wants this one.</param>
/// <param name="HasRun">One is in progress here, and the server hasn't heard of its end.</param>
/// <param name="HasNewerRun">The same run came further on another device.</param>
/// <param name="PrefersCopy">Also over a run.</param>
/// <param name="IsFirstOfLink">The first start after a guest has got a login.</param>
public readonly record struct PullFacts(
    bool IsStranger,
    bool HasAnswer,
    bool HasText,
    bool HasProgress,
    bool IsForced,
    bool HasRun,
    bool HasNewerRun,
    bool PrefersCopy,
    bool IsFirstOfLink
)
{
    public PullDecision Decide()
    {
        if (IsStranger)
            return HasText ? PullDecision.Merge
                : !HasAnswer ? PullDecision.Wait
                : HasProgress ? PullDecision.TakeProgress
                : IsForced ? PullDecision.Refuse
                : PullDecision.BeginAnew;
        if (IsFirstOfLink && !IsForced)
            return PullDecision.KeepLinked;
        if (HasText)
            return HasRun && !HasNewerRun && !PrefersCopy && !IsForced ? PullDecision.KeepRun : PullDecision.Merge;
        return !IsForced || !HasAnswer ? PullDecision.Keep
            : HasProgress ? PullDecision.TakeProgress
            : PullDecision.Refuse;
    }
}
