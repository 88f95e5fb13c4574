using System.Numerics;
using Engine;

/// <summary>What a raid was worth.</summary>
public sealed partial class ResultPanel
{
    const float ScoreSeconds = 0.3f,
        RecordSeconds = 0.75f,
        RecordTilt = 8;

    public Box? borderBlockadeResultGO,
        borderBlockadeNewRecordGO;

    /// <summary>Seen once the server has paid some.</summary>
    public Box? raidCoins;
    public Text? raidCoinsText;

    /// <summary>Below the numbers, when he has never won any.</summary>
    public Box? raidRewards;
    public Text? raidRewardsUses;
    public Text? borderBlockadeDamageText,
        borderBlockadeTimeBonusText,
        borderBlockadeFinalScoreText;
    public BingoBoardView? borderBlockadeBoardView3x3,
        borderBlockadeBoardView4x4;

    public void ShowBorderBlockadeVictory(BorderBlockadeService.ScoreResult? scoreResult, Action onConfirm)
    {
        Object.IsOn = true;
        ResetMoonEvent();
        if (scoreResult is null)
            return;
        _onConfirmHandler = onConfirm;
        ShowOnly(borderBlockadeResultGO);
        if (borderBlockadeResultGO is null)
        {
            Log.Error("[BorderBlockade] Result(RaidBattleEnd) 결과 패널을 찾지 못했습니다.");
            GoOnWithoutResult("its view is missing");
            return;
        }
        TryToFill(() => FillRaid(scoreResult));
        Come(borderBlockadeConfirmButton, inputBlockDuration);
    }

    /// <summary>For the result that is shown.</summary>
    public void ShowRaidCoins(int coins)
    {
        raidCoins?.Object.IsOn = coins > 0;
        Write(raidCoinsText, "+" + ResultNumbers.Grouped(coins));
        Item? coin = DataManager.Instance.ItemDB.GetItemByID((int)ItemIDType.BorderBlockadeSeason1Coin);
        raidRewards?.Object.IsOn = coins > 0 && coin is not null && Explain([coin], raidRewardsUses);
    }

    void FillRaid(BorderBlockadeService.ScoreResult scoreResult)
    {
        Write(borderBlockadeDamageText, ResultNumbers.Grouped(scoreResult.damage));
        Write(borderBlockadeTimeBonusText, "+" + ResultNumbers.Grouped(scoreResult.timeBonus));
        Write(borderBlockadeFinalScoreText, ResultNumbers.Grouped(scoreResult.finalScore));
        ShowRaidCoins(0);
        if (borderBlockadeNewRecordGO is { } record)
        {
            record.Object.IsOn = scoreResult.isNewRecord;
            record.Object.LocalAngle = RecordTilt;
        }
        ShowHero(borderBlockadeHero, TakeTally());
        Stamp(borderBlockadeFinalScoreText, ScoreSeconds);
        Stamp(borderBlockadeNewRecordGO, RecordSeconds);
        FillBoard(borderBlockadeBoardView3x3, borderBlockadeBoardView4x4);
    }

    /// <summary>Comes late and from near, so that it is looked at.</summary>
    void Stamp(Component? part, float afterSeconds)
    {
        if (part is null)
            return;
        part.Object.LocalScale = Vector2.Zero;
        Sequence coming = Game.Tweens.Sequence(this);
        coming.Insert(afterSeconds, part.Object.ScaleTo(1, 0.3f).With(Ease.OutBack));
        coming.InRealTime();
    }

    static void Write(Text? label, string text)
    {
        if (label is not null)
            label.Value = text;
    }
}
