using Engine;

public partial class TransitionCanvasManager
{
    /// <summary>The board as it was when the run ended. What comes after must not change the result.</summary>
    public readonly record struct ResultBoardSnapshot(
        BlessInstance?[,]? BoardState,
        int BoardDimension,
        bool[]? CursedSlots,
        TagColorMapping? ColorMapping,
        Color[]? FrameColors
    )
    {
        public bool IsValid => BoardState is not null && BoardDimension > 0;
    }

    public static ResultBoardSnapshot CaptureResultBoardFromBingoManager()
    {
        BingoManager bingo = BingoManager.Instance;
        return new(
            bingo.GetCurrentBoardState(),
            bingo.BoardDimension,
            [.. bingo.GetCursedSlots()],
            bingo.colorMapping,
            bingo.GetFrameColors()
        );
    }
}
