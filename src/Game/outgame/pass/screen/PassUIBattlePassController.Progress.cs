using Engine;
using static PassService;

/// <content>How far it is to the next level, and what brings the player there.</content>
public sealed partial class PassUIBattlePassController
{
    void ShowProgress(BattlePassDetail pass, int reached)
    {
        var kind = PassKind.Of(pass);
        BattlePassTierEntry? next = pass.tiers.Find(tier => tier.tier > reached);
        ShowWay(pass, kind, reached, next);
        _points ??= progressCurrencyIcon.picture;
        progressCurrencyIcon.picture = kind.Icon ?? _points;
        progressCurrencyIcon.Object.IsOn = kind.HasIcon;
        kind.TellSource(subscriptionText, pass);
        // Beside rewards that can be taken, the line about the next stage would seem to lock them.
        subscriptionText.Object.IsOn = !kind.HasStages || next is not null && !HasClaimablePassReward(pass);
    }

    /// <summary>Shows how far it is to the next level.</summary>
    void ShowWay(BattlePassDetail pass, PassKind kind, int reached, BattlePassTierEntry? next)
    {
        progressSlider.Object.IsOn = kind.HasGauge;
        seasonText.Object.IsOn = !kind.HasGauge;
        progressBar.Object.IsOn = true;
        progressBtnRoot.Object.IsOn = kind.HasPoints && next is not null && !PassTimes.IsOver(pass.endDate);
        int count = kind.Count(pass);
        if (next is null)
        {
            int all = kind.HasPoints ? 0 : count;
            ShowGauge(all, all, filled: 1);
            reachedText.Value = "0";
            levelText.Value = pass.tiers.Count == 0 ? "" : $"{kind.SignOf(pass, pass.tiers[^1].tier)}";
            return;
        }
        int from = kind.CountAt(pass, reached),
            to = kind.CountAt(pass, next.tier);
        // Points are counted anew from each level on, and everything else from the start of the pass.
        int start = kind.HasPoints ? from : 0;
        ShowGauge(count - start, to - start, (float)(count - from) / Math.Max(1, to - from));
        // Where the gauge begins: "75 / 80" is half of the way from 70.
        reachedText.Value = $"{kind.SignOf(pass, reached)}";
        levelText.Value = $"{kind.SignOf(pass, next.tier)}";
        progressBtnCostText.Value = AnimatedCurrencyDisplay.FormatNumber(to - count);

        void ShowGauge(int shown, int of, float filled)
        {
            progressText.Value = string.Create(Texts.Writing, $"{shown:N0} / {of:N0}");
            filling.filled = filled;
        }
    }
}
