using System.Collections;
using Engine;

/// <summary>Remembers the board as it was when the new blessing came, to show what the placement has changed.</summary>
sealed class BoardBefore(BingoManager board)
{
    const float LineSeconds = 1;

    readonly List<BingoLine> _lines = [.. board.CompletedLines];

    public BlessInstance?[,] Blessings { get; } = board.GetCurrentBoardState();

    /// <summary>Lets curses break and new lines light up, and waits until that was seen.</summary>
    public IEnumerator Co_ShowChange(BlessBingoPopup view, PlacementOutcome outcome, float curseSeconds)
    {
        (BingoBoardView shown, float seconds) = (view.CurrentBoard, 0);
        shown.RefreshPendingNewBingoPulse(null, []);
        foreach (int slot in outcome.BrokenCurses)
        {
            shown.BreakCurse(slot);
            seconds = curseSeconds;
        }
        List<BingoLine> lines = board.FindAllCompletedLines(outcome.Board),
            fresh = lines.FindAll(line => !_lines.Contains(line) || HasChanged(line, outcome.Board));
        if (fresh.Count > 0)
        {
            seconds = Math.Max(seconds, LineSeconds);
            view.HoldBreath(
                [.. fresh.SelectMany(board.GetSlotIndicesFromLine)],
                board.colorMapping.GetColorByTag(BingoLines.CommonTags(fresh[0], outcome.Board).First())
            );
            yield return null;
        }
        shown.SetPreviousCompletedLines(lines.Except(fresh));
        shown.UpdateBoard(outcome.Board, spawnEffects: true);
        if (seconds > 0)
            yield return Wait.RealSeconds(seconds);
    }

    bool HasChanged(BingoLine line, BlessInstance?[,] now) =>
        board.GetSlotIndicesFromLine(line).Exists(slot => now.At(slot) != Blessings.At(slot));
}
