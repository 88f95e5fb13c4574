using System.Numerics;
using Engine;

/// <summary>What a raid was worth.</summary>
public sealed class RaidResultView : ResultView<RaidResult>
{
    const float ScoreSeconds = 0.3f,
        RecordSeconds = 0.75f,
        StampSeconds = 0.3f,
        RecordTilt = 8;

    /// <summary>Says whether the boss was beaten.</summary>
    public required Text title;

    /// <summary>The name of the damage. It also says how much of his health that was.</summary>
    public required Text damageName;
    public required Text damage,
        timeBonus,
        finalScore;
    public required Box newRecord;
    public required BingoBoardView smallBoard,
        largeBoard;

    /// <summary>Seen when the server has paid coins.</summary>
    public required Box coins;
    public required Text coinsText;
    public required Item currency;

    /// <summary>Says below the numbers what the coins are for, to a player who has never won any.</summary>
    public required Box about;
    public required Text uses;

    protected override void Fill(RaidResult result)
    {
        BorderBlockadeService.ScoreResult score = result.Score;
        bool isWon = result.BossLoss >= 100;
        title.Show(isWon ? "result.victory" : "result.raid");
        if (result.BossLoss is { } part)
            damageName.Show("result.damage_part", part);
        else
            damageName.Show("result.damage");
        damage.Value = ResultNumbers.Grouped(score.damage);
        timeBonus.Value = "+" + ResultNumbers.Grouped(score.timeBonus);
        finalScore.Value = ResultNumbers.Grouped(score.finalScore);
        coins.Object.IsOn = result.Coins > 0;
        coinsText.Value = "+" + ResultNumbers.Grouped(result.Coins);
        if (!isWon && result.MostCoins > result.Coins)
            coinsText.Value += " / " + ResultNumbers.Grouped(result.MostCoins);
        about.Object.IsOn = result.Coins > 0 && RewardUses.Explain([currency], uses);
        newRecord.Object.IsOn = score.isNewRecord;
        newRecord.Object.LocalAngle = RecordTilt;
        ShowHero(result.Hero);
        Stamp(finalScore, ScoreSeconds);
        Stamp(newRecord, RecordSeconds);
        result.Board.ShowOn(smallBoard, largeBoard);
    }

    /// <summary>Lets a part pop up later than the others, so that the player looks at it.</summary>
    static void Stamp(Component part, float afterSeconds)
    {
        part.Object.LocalScale = Vector2.Zero;
        part.Object.ScaleTo(1, StampSeconds).With(Ease.OutBack).After(afterSeconds).InRealTime();
    }
}
