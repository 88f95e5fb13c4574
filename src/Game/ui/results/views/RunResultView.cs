using Engine;

/// <summary>Victory or defeat: the hero, how far he came, his board and what he brings home.</summary>
public sealed class RunResultView : ResultView<RunResult>
{
    public required ResultNumbers numbers;
    public required BingoBoardView smallBoard,
        largeBoard;
    public required ResultRewardList rewards;

    /// <summary>Who has struck the hero down. Only a defeat shows that.</summary>
    public FellerSign? feller;

    /// <summary>Says whether a run was lost, also by its time, or given up.</summary>
    public Text? lossTitle;

    protected override void Fill(RunResult result)
    {
        RunTally tally = result.Tally;
        ShowHero(result.Hero);
        numbers.Show(tally);
        feller?.Show(tally.Feller);
        lossTitle?.Show(
            tally.IsGivenUp ? "result.given_up"
            : tally.IsTimeOver ? "result.time_over"
            : "result.defeat"
        );
        result.Board.ShowOn(smallBoard, largeBoard);
        if (result.AreGivenBack)
            rewards.ShowGivenBack(result.Rewards, tally.Finds);
        else
            rewards.ShowWon([.. result.Rewards, .. tally.Finds]);
    }
}
