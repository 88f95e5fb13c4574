using Engine;

/// <summary>Follows the board of blessings for as long as it lasts.</summary>
public abstract class KarmaPositiveBoardEffect : KarmaPositiveEffect
{
    protected const float Least = 0.0001f;

    Ref<Player> _boundPlayer;

    public sealed override void Apply(Player player)
    {
        _boundPlayer = player;
        if (EventManager.Instance is { } events)
            events.OnBoardUpdated += Follow;
        Follow(BingoManager.InstanceOrNone?.GetCurrentBoardState() ?? new BlessInstance?[0, 0]);
    }

    public override void CleanUp(Player player)
    {
        if (EventManager.InstanceOrNone is { } events)
            events.OnBoardUpdated -= Follow;
        _boundPlayer = default;
        base.CleanUp(player);
    }

    /// <summary>In place of what it gave before.</summary>
    protected abstract IEnumerable<(StatType Stat, StatModifier Change)> ChangesFor(
        BingoManager bingo,
        BlessInstance?[,] board
    );

    void Follow(BlessInstance?[,] board)
    {
        if (_boundPlayer.Now?.AttributeSystem is not { } stats)
            return;
        stats.RemoveAllModifiersFromSource(this);
        if (BingoManager.InstanceOrNone is { } bingo)
            foreach ((StatType stat, StatModifier change) in ChangesFor(bingo, board))
                stats.AddModifier(stat, change);
        stats.SetDirty();
    }
}
