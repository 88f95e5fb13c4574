/*
 * Fills the result of a song: texts, rewards and hero are set at once, while four numbers count up
 * from 0 within one sequence. Fill builds that sequence and keeps it in _counts, from which
 * EntranceSeconds reads its length, so the length is right only after Fill has run. Disabled kills
 * the sequence, so that no count goes on writing to the labels of a hidden view.
 */
using Engine;

/// <summary>The moon festival: how well the rhythm was kept.</summary>
public sealed class SongResultView : ResultView<SongResult>
{
    const float ViewSeconds = 3.24f,
        ShortestCountSeconds = 0.01f;

    public required Text title;

    /// <summary>The name of the score. For a song that was lost it says that this is no record.</summary>
    public required Text scoreName;

    /// <summary>Seen behind a hero who has won a song.</summary>
    public required Box rays;
    public required Text score,
        perfect,
        good,
        miss;
    public required ResultRewardList rewards;
    public float scoreDelay = 2.23f,
        perfectDelay = 2.67f,
        goodDelay = 2.75f,
        missDelay = 2.83f,
        countSeconds = 0.65f;

    Sequence? _counts;

    /// <summary>
    /// With the default delays the last count starts at 2.83 s and runs for 0.65 s, so 3.48 s wins
    /// over ViewSeconds.
    /// </summary>
    internal override float EntranceSeconds => Math.Max(ViewSeconds, _counts?.Seconds ?? 0);

    protected override void Fill(SongResult result)
    {
        Sequence counts = _counts = Game.Tweens.Sequence(this);
        Count(score, result.Score, scoreDelay);
        Count(perfect, result.Perfect, perfectDelay);
        Count(good, result.Good, goodDelay);
        Count(miss, result.Miss, missDelay);
        counts.InRealTime();
        title.Show(result.IsLost ? "result.defeat" : "result.moon");
        scoreName.Show(result.IsLost ? "result.points_lost" : "result.points");
        rays.Object.IsOn = !result.IsLost;
        // Without an item, or with an amount of 0, the list is empty and ShowWon hides it.
        rewards.ShowWon(
            result.Reward is { Item: { } item, Amount: > 0 and var amount }
                ? [new((ItemIDType)item.itemID, amount)]
                : []
        );
        ShowHero(result.Hero, result.IsLost ? "beaten" : null);

        void Count(Text label, int value, float delay)
        {
            label.Value = "0";
            // Multiplies as double, since a float can't hold every whole number above 16,777,216
            // and a large score could end on a wrong value.
            counts.Insert(
                Math.Max(0, delay),
                Game.Tweens.Run(label, Math.Max(ShortestCountSeconds, countSeconds), part =>
                        label.Value = ResultNumbers.Grouped((long)Math.Round(value * (double)part))
                    )
                    .With(Ease.OutCubic)
            );
        }
    }

    protected override void Disabled()
    {
        _counts?.Kill();
        _counts = null;
    }
}
