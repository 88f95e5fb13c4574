/// <summary>
/// A mode whose levels open one after the other. The server keeps how far the player has come, in fields of its own for
/// each mode; in the game only the mode's class names them.
/// </summary>
public abstract class LevelMode : SpecialMode
{
    public override bool OffersLevels => true;
    public override int OpenLevel => EventModeData.NextLevel(HighestWon, LastLevel);
    public override int LastLevel => EventModeData.LastOf(Type);

    /// <summary>The highest level that was won, as the account has it; 0 for none.</summary>
    public abstract ref int HighestWon { get; }

    /// <summary>
    /// The highest open level, for modes that store that too. In all others it only follows from
    /// <see cref="HighestWon"/>.
    /// </summary>
    protected virtual int StoredLevel
    {
        get => OpenLevel;
        set { }
    }

    /// <summary>What the server says at each start.</summary>
    public abstract ToldLevels Read(SaveSnapshotServerFields told);

    /// <summary>What it says with a reward of this mode, so that a victory opens the next level at once.</summary>
    public abstract ToldLevels Read(RunClaimEventRewardResponse told);

    public override int LevelFrom(int chosen) => chosen < 1 ? OpenLevel : Math.Min(chosen, OpenLevel);

    /// <summary>Takes over what the server says with a reward. False when that is nothing.</summary>
    /// <param name="level">The level that was paid.</param>
    public virtual bool TryTake(RunClaimEventRewardResponse answer, int level)
    {
        ToldLevels told = Read(answer);
        Take(told, static (_, there) => there);
        return told != default;
    }

    /// <param name="choose">Gets what is known here and what is told, and says which of them counts.</param>
    public void Take(ToldLevels told, Func<int, int, int> choose)
    {
        if (told.HighestWon is { } won)
            HighestWon = choose(HighestWon, Math.Clamp(won, 0, LastLevel));
        if (told.HighestOpen is { } open)
            StoredLevel = choose(StoredLevel, Math.Clamp(open, 1, LastLevel));
        else if (told.HighestWon is not null)
            StoredLevel = OpenLevel;
    }
}
