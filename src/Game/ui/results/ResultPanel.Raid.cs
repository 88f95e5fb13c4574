using System.Numerics;
using Engine;

/// <summary>What a raid was worth.</summary>
public sealed partial class ResultPanel
{
    const float ScoreSeconds = 0.3f,
        RecordSeconds = 0.75f,
        StampSeconds = 0.3f,
        RecordTilt = 8;

    /// <summary>Without it the player is led home at once.</summary>
    public Box? borderBlockadeResultGO;
    public required Box borderBlockadeNewRecordGO;

    /// <summary>Seen once the server has paid coins.</summary>
    public required Box raidCoins;
    public required Text raidCoinsText;
    public required Item raidCurrency;

    /// <summary>Says below the numbers what the coins are for, to a player who has never won any.</summary>
    public required Box raidRewards;
    public required Text raidRewardsUses;
    public required Text borderBlockadeDamageText,
        borderBlockadeTimeBonusText,
        borderBlockadeFinalScoreText;
    public required BingoBoardView borderBlockadeBoardView3x3,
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
            // The cover hides everything, so the player couldn't confirm it himself.
            Log.Error("[BorderBlockade] The result of the raid has no view. Going on without it.");
            Run(Co_Confirm());
            return;
        }
        TryToFill(() => FillRaid(scoreResult));
        Come(borderBlockadeConfirmButton, inputBlockDuration);
    }

    /// <summary>Adds the coins to the result that is shown.</summary>
    public void ShowRaidCoins(int coins)
    {
        raidCoins.Object.IsOn = coins > 0;
        raidCoinsText.Value = "+" + ResultNumbers.Grouped(coins);
        raidRewards.Object.IsOn = coins > 0 && Explain([raidCurrency], raidRewardsUses);
    }

    void FillRaid(BorderBlockadeService.ScoreResult scoreResult)
    {
        borderBlockadeDamageText.Value = ResultNumbers.Grouped(scoreResult.damage);
        borderBlockadeTimeBonusText.Value = "+" + ResultNumbers.Grouped(scoreResult.timeBonus);
        borderBlockadeFinalScoreText.Value = ResultNumbers.Grouped(scoreResult.finalScore);
        ShowRaidCoins(0);
        SceneObject record = borderBlockadeNewRecordGO.Object;
        record.IsOn = scoreResult.isNewRecord;
        record.LocalAngle = RecordTilt;
        ShowHero(borderBlockadeHero, TakeTally());
        Stamp(borderBlockadeFinalScoreText, ScoreSeconds);
        Stamp(borderBlockadeNewRecordGO, RecordSeconds);
        FillBoard(borderBlockadeBoardView3x3, borderBlockadeBoardView4x4);
    }

    /// <summary>Lets a part pop up later than the others, so that the player looks at it.</summary>
    static void Stamp(Component part, float afterSeconds)
    {
        part.Object.LocalScale = Vector2.Zero;
        part.Object.ScaleTo(1, StampSeconds).With(Ease.OutBack).After(afterSeconds).InRealTime();
    }
}
