/// <summary>
/// A draw that was asked for. Whatever becomes of the screen meanwhile, its prize leaves the board once.
/// </summary>
sealed class PrizeDraw(string board, Task<DimensionSummonDrawResultDto?> answer)
{
    bool _isMoved;

    public bool IsAnswered => answer.IsCompleted;

    /// <summary>What was drawn; null without an answer.</summary>
    public DimensionSummonDrawResultDto? Result => answer.IsCompletedSuccessfully ? answer.Result : null;

    public static bool HasWon(
        [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] DimensionSummonDrawResultDto? result
    ) => result is { Success: true } && (result.Items.Count > 0 || result.Idempotent);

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
