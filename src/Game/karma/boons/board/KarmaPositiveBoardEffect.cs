/// <summary>Follows the board of blessings for as long as it lasts.</summary>
public abstract class KarmaPositiveBoardEffect : KarmaPositiveEffect
{
    public sealed override void Begin(WorkingCard card)
    {
        EventManager events = EventManager.Instance;
        card.Listen(() => events.OnBoardUpdated += Hear, () => events.OnBoardUpdated -= Hear);
        Hear(BingoManager.Instance.GetCurrentBoardState());

        void Hear(BlessInstance?[,] board) => Follow(card, BingoManager.Instance, board);
    }

    /// <summary>Changes what the card does for this board, in place of what it did for the last one.</summary>
    protected abstract void Follow(WorkingCard card, BingoManager bingo, BlessInstance?[,] board);
}
