using Engine;

public partial class TransitionCanvasManager
{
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

        /// <summary>The board in play, where no other one was given.</summary>
        internal ResultBoardSnapshot OrInPlay() => IsValid ? this : CaptureResultBoardFromBingoManager();

        /// <summary>Shows it in the view that has its size.</summary>
        internal void ShowOn(BingoBoardView small, BingoBoardView large)
        {
            bool isLarge = BoardDimension == 4;
            small.Object.IsOn = !isLarge;
            large.Object.IsOn = isLarge;
            (isLarge ? large : small).UpdateBoardFromSnapshot(
                BoardState,
                BoardDimension,
                CursedSlots,
                FrameColors,
                ColorMapping
            );
        }
    }
}
