using System.Diagnostics.CodeAnalysis;

/// <summary>
/// A draw for which the server was asked. Its prize is taken off the board exactly once, even if the screen has closed
/// before the answer comes.
/// </summary>
sealed class PrizeDraw(string board, Task<DimensionSummonDrawResultDto?> answer)
{
    bool _isMoved;

    public bool IsAnswered => answer.IsCompleted;

    /// <summary>What was drawn; null without an answer, also when another account has begun to play.</summary>
    public DimensionSummonDrawResultDto? Result => answer.IsCompletedSuccessfully ? answer.Result : null;

    public static bool HasWon([NotNullWhen(true)] DimensionSummonDrawResultDto? result) =>
        result is { Success: true } && (result.Items.Count > 0 || result.Idempotent);

    public void MoveBoardOnce()
    {
        if (_isMoved || !HasWon(Result))
            return;
        _isMoved = true;
        GachaManager.ApplyDimensionSummonProgressFromResult(board, Result);
    }

    /// <summary>
    /// Moves the board on as soon as the answer is there, since the screen has closed or shown the prize.
    /// </summary>
    public async Task Settle()
    {
        await answer;
        MoveBoardOnce();
    }
}
