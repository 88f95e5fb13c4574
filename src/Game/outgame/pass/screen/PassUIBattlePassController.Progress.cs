using Engine;
using static PassService;

/// <content>How far it is to the next level, and what brings the player there.</content>
public sealed partial class PassUIBattlePassController
{
    void ShowProgress(BattlePassDetail pass, int reached)
    {
        PassKind kind = KindOf(pass);
        BattlePassTierEntry? next = pass.tiers.Find(tier => tier.tier > reached);
        ShowWay(pass, kind, reached, next);
        ShowSource(pass, kind, reached, next);
    }

    /// <summary>Shows how far it is to the next level.</summary>
    void ShowWay(BattlePassDetail pass, PassKind kind, int reached, BattlePassTierEntry? next)
    {
        bool hasGauge = kind is PassKind.Points or PassKind.Astra or PassKind.Draws;
        progressSlider.Object.IsOn = hasGauge;
        seasonText.Object.IsOn = !hasGauge;
        progressBar.Object.IsOn = true;
        progressBtnRoot.Object.IsOn = kind == PassKind.Points && next is not null && !PassTimes.IsOver(pass.endDate);
        int count = kind switch
        {
            PassKind.Astra => pass.currentLevel,
            PassKind.Draws => ResolveEquipmentDrawCountForDetail(pass),
            _ => pass.currentPassXp,
        };
        if (next is null)
        {
            int all = kind == PassKind.Points ? 0 : count;
            ShowGauge(all, all, filled: 1);
            reachedText.Value = "0";
            levelText.Value = pass.tiers.Count == 0 ? "" : $"{PassWords.SignOf(pass, pass.tiers[^1].tier)}";
            return;
        }
        int from = CountAt(reached),
            to = CountAt(next.tier);
        // Points are counted anew from each level on, and everything else from the start of the pass.
        int start = kind == PassKind.Points ? from : 0;
        ShowGauge(count - start, to - start, (float)(count - from) / Math.Max(1, to - from));
        // Where the gauge begins: "75 / 80" is half of the way from 70.
        reachedText.Value = $"{PassWords.SignOf(pass, reached)}";
        levelText.Value = $"{PassWords.SignOf(pass, next.tier)}";
        progressBtnCostText.Value = AnimatedCurrencyDisplay.FormatNumber(to - count);

        int CountAt(int tier) => kind == PassKind.Astra ? tier : GetCumulativeRequiredForTier(pass, tier);

        void ShowGauge(int shown, int of, float filled)
        {
            progressText.Value = string.Create(Texts.Writing, $"{shown:N0} / {of:N0}");
            filling.filled = filled;
        }
    }

    /// <summary>Tells what brings the hero to the next level.</summary>
    void ShowSource(BattlePassDetail pass, PassKind kind, int reached, BattlePassTierEntry? next)
    {
        _points ??= progressCurrencyIcon.picture;
        progressCurrencyIcon.picture = kind == PassKind.Draws ? PassWords.DrawnIcon : _points;
        progressCurrencyIcon.Object.IsOn = kind != PassKind.Astra;
        bool isStages = kind is PassKind.Stages or PassKind.CampaignStages;
        // Beside rewards that can be taken, the line about the next stage would seem to lock them.
        subscriptionText.Object.IsOn = !isStages || next is not null && !HasClaimablePassReward(pass);
        if (isStages)
            subscriptionText.Show("UI_ReqStageClear_Info", reached + 1);
        else if (kind == PassKind.MineFloors)
            subscriptionText.Show("UI_MineProgress_Format", pass.currentPassXp);
        else
            subscriptionText.Show(
                kind switch
                {
                    PassKind.Astra => "UI_AstraPass_Desc",
                    PassKind.Draws => "UI_EquipmentPass_Desc",
                    _ => "UI_BattlePassExpSource_Info",
                }
            );
    }
}
