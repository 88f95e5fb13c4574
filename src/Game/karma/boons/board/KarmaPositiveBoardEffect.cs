using Engine;

/// <summary>Follows the board of blessings for as long as it lasts.</summary>
public abstract class KarmaPositiveBoardEffect : KarmaPositiveEffect
{
    protected const float Least = 0.0001f;

    Ref<Player> _boundPlayer;

    public sealed override void Apply(Player player)
    {
        _boundPlayer = player;
        EventManager.Instance.OnBoardUpdated += Follow;
        Follow(BingoManager.Instance.GetCurrentBoardState());
    }

    public override void CleanUp(Player player)
    {
        EventManager.Instance.OnBoardUpdated -= Follow;
        _boundPlayer = default;
        base.CleanUp(player);
    }

    /// <summary>
    /// The stats that the card changes for this board, in place of all that it has changed before. Called once for each
    /// board, so a card may also set other values of the run here.
    /// </summary>
    protected abstract IEnumerable<(StatType Stat, StatModifier Change)> ChangesFor(
        BingoManager bingo,
        BlessInstance?[,] board
    );

    void Follow(BlessInstance?[,] board)
    {
        if (_boundPlayer.Now?.AttributeSystem is not { } stats)
            return;
        stats.RemoveAllModifiersFromSource(this, emitDirty: false);
        foreach ((StatType stat, StatModifier change) in ChangesFor(BingoManager.Instance, board))
            stats.AddModifier(stat, change);
        stats.SetDirty();
    }
}
