using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;
using OutGame.Analytics;

/// <summary>
/// The screen of the star plant. The player buys levels on two cards, and a stalk in the middle shows them as leaves.
/// He can buy faster than it grows, so it follows in its own time (<see cref="Co_Pump"/>) and waits at each gift until
/// he has taken it. <see cref="AstraManager"/> decides what can be bought.
/// </summary>
public sealed class AstraPopupController : Component
{
    const float GoalPopupDelay = 0.5f,
        GuideSeconds = 3,
        SeedSeconds = 0.2f,
        HeldStepSeconds = 0.12f,
        ShakeDegrees = 7;

    public required Text seeds,
        goalLevel;
    public required AstraStalk stalk;
    public required Button blossom,
        stalkTap,
        previewButton;
    public required Image goalIcon;
    public required Box end,
        seed;
    public required AstraStatCardView attack,
        health;
    public required AstraGuide guide;
    public required AstraGoalPopup goalPopup;
    public required AstraPreview preview;

    /// <summary>Lets the stalk climb to <see cref="_target"/>.</summary>
    Routine? _pump;

    /// <summary>A purchase is being written to the disk.</summary>
    bool _upgradeBusy;

    /// <summary>The level that the stalk shows, and the one that it climbs to.</summary>
    int _shown,
        _target;

    static AstraManager Astra => AstraManager.Instance;

    bool IsWaitingForGift => goalPopup.Object.IsOn;

    public void RefreshAll()
    {
        RefreshSummary();
        if (!IsWaitingForGift)
            RefreshGoal();
        RefreshCards();
    }

    /// <summary>Tells in a speech bubble what a gift does.</summary>
    /// <param name="reachedIndex">The place of the gift, from 1.</param>
    public void ShowGuidePopupForRewardIndex(int reachedIndex)
    {
        if (!_upgradeBusy && !IsWaitingForGift && Astra.RewardTable.GetRewardByReachedIndex(reachedIndex) is { } gift)
            preview.paper.Show(gift, GuideSeconds);
    }

    protected override void Created()
    {
        attack.BuyPressed += () => Buy(AstraStatType.Attack);
        health.BuyPressed += () => Buy(AstraStatType.Hp);
        attack.BuyHeld += () => Run(Co_BuyWhileHeld(attack, AstraStatType.Attack));
        health.BuyHeld += () => Run(Co_BuyWhileHeld(health, AstraStatType.Hp));
        blossom.Authored += ToggleGuide;
        stalkTap.Authored += ToggleGuide;
        previewButton.Authored += () => preview.Open(this);
    }

    protected override void Enabled()
    {
        foreach (Component hidden in (ReadOnlySpan<Component>)[goalPopup, guide, preview, seed])
            hidden.Object.IsOn = false;
        Astra.OnAstraChanged += RefreshAll;
        UserCurrencyManager.Instance.OnStarSeedChanged += Refresh;
        Astra.SyncMilestoneGateForOpenState();
        _shown = _target = Astra.TotalLevel;
        bool isGiftWaiting = Astra.IsUpgradeBlockedByMilestoneGate();
        stalk.Begin(_shown, isRoundDone: isGiftWaiting);
        RefreshAll();
        if (isGiftWaiting)
            _pump = Run(Co_Pump(isGiftWaiting: true));
        else if (Astra.GetNextRewardEntryForDisplay() is { } next)
            guide.Show(next, GuideSeconds);
    }

    /// <summary>A gift that wasn't taken waits until the screen opens again.</summary>
    protected override void Disabled()
    {
        Astra.OnAstraChanged -= RefreshAll;
        UserCurrencyManager.Instance.OnStarSeedChanged -= Refresh;
    }

    void Refresh(int seedsLeft) => RefreshAll();

    void RefreshSummary() =>
        seeds.Value = AnimatedCurrencyDisplay.FormatCompactNumber(AstraManager.GetCurrentStarSeed());

    void RefreshGoal()
    {
        AstraRewardEntry? next = Astra.GetNextRewardEntryForDisplay();
        blossom.Object.IsOn = next is not null;
        end.Object.IsOn = next is null;
        if (next is null)
            return;
        goalIcon.picture = next.icon;
        goalLevel.Value = AnimatedCurrencyDisplay.FormatNumber(Astra.GetNextGoalDisplayLevel());
    }

    void RefreshCards()
    {
        bool canBuy = !_upgradeBusy && !IsWaitingForGift,
            isAttackNext = Astra.AttackLevel <= Astra.HpLevel;
        attack.Show(AstraStatType.Attack, Astra.GetAttackBonusValue(), isAttackNext, canBuy);
        health.Show(AstraStatType.Hp, Astra.GetHpBonusValue(), !isAttackNext, canBuy);
    }

    void ToggleGuide()
    {
        if (_upgradeBusy || IsWaitingForGift)
            return;
        if (guide.Object.IsOn)
            guide.Hide();
        else if (Astra.GetNextRewardEntryForDisplay() is { } next)
            guide.Show(next);
    }

    /// <summary>One level after the other, up to the next gift or the last seeds.</summary>
    IEnumerator Co_BuyWhileHeld(AstraStatCardView card, AstraStatType stat)
    {
        while (card.IsHeldDown && !IsWaitingForGift && Astra.GetUpgradeUnavailableReason(stat).Length == 0)
        {
            if (!_upgradeBusy)
                Buy(stat);
            yield return Wait.RealSeconds(HeldStepSeconds);
        }
        yield return Wait.Until(() => !card.IsHeldDown);
        RefreshCards();
    }

    void Buy(AstraStatType stat)
    {
        RtOp? op = RetentionTelemetry.BeginAction(
            RtAction.AstraUpgrade,
            stat == AstraStatType.Attack ? "attack" : "hp"
        );
        bool isLocked = Astra.IsUpgradeBlockedByMilestoneGate();
        if (isLocked || _upgradeBusy || IsWaitingForGift)
            RetentionTelemetry.ReportLocalBlocked(op, isLocked ? RtReason.Locked : RtReason.Busy);
        else
            Buy(stat, op).Watch("buying an upgrade");
    }

    async Task Buy(AstraStatType stat, RtOp? op)
    {
        bool isBlocked = AstraReports.TellBlocked(op, stat);
        RetentionTelemetry.SetPendingAstraOp(op);
        _upgradeBusy = true;
        bool hasHero = CombatPowerSnapshots.TryRoundActiveCombatPower(out int power),
            isBought;
        try
        {
            isBought = await Astra.TryUpgradeStatAsync(stat);
        }
        finally
        {
            _upgradeBusy = false;
        }
        AstraReports.TellOutcome(op, isBought, isBlocked);
        if (isBought && hasHero)
            PowerUpIndicatorController.TellInCamp(power);
        // The screen may have been closed meanwhile.
        if (!IsActive)
            return;
        RefreshAll();
        if (!isBought)
            return;
        AstraStatCardView card = stat == AstraStatType.Attack ? attack : health;
        card.Cheer();
        Drop(card);
        _target = Math.Max(_target, Astra.TotalLevel);
        if (_pump is not { HasEnded: false })
            _pump = Run(Co_Pump(isGiftWaiting: false));
    }

    /// <summary>A seed falls from the card to the stalk's foot.</summary>
    void Drop(AstraStatCardView card)
    {
        seed.Shift = default;
        seed.Object.IsOn = true;
        Game.Screens.Layout();
        Area foot = stalk.Object.Need<Box>().AreaOnCanvas;
        Vector2 rest = seed.AreaOnCanvas.Middle,
            from = card.Object.Need<Box>().AreaOnCanvas.Middle - rest,
            to = new Vector2(foot.Middle.X, foot.Least.Y) - rest;
        Game.Tweens.Kill(seed);
        Game.Tweens.Run(seed, SeedSeconds, part => seed.Shift = Vector2.Lerp(from, to, part))
            .With(Ease.InQuad)
            .OnCompleted(() => seed.Object.IsOn = false);
    }

    /// <summary>
    /// Climbs level by level until the stalk shows all that were bought, also those bought meanwhile.
    /// </summary>
    /// <param name="isGiftWaiting">Whether the screen was closed before the player had taken his last gift.</param>
    IEnumerator Co_Pump(bool isGiftWaiting)
    {
        if (isGiftWaiting)
            yield return Co_GiveGift();
        else
            yield return Wait.RealSeconds(SeedSeconds);
        while (_shown < _target)
        {
            _shown++;
            Sfx.PlayUI(SfxId.UI_AstraLevelUp);
            yield return stalk.Co_Climb(_shown, isInHurry: _target - _shown > 2);
            if (_shown % AstraRewardTable.RewardStepTotalLevel != 0)
                continue;
            // As if the gift wanted to get out.
            blossom.Shake(ShakeDegrees, GoalPopupDelay, swings: 4);
            yield return Wait.RealSeconds(GoalPopupDelay);
            yield return Co_GiveGift();
        }
    }

    IEnumerator Co_GiveGift()
    {
        guide.Object.IsOn = false;
        goalPopup.Show(Astra.RewardTable.GetCurrentReward(_shown)!); // Only called on the level of a gift.
        RefreshCards();
        while (!goalPopup.IsTaken)
            yield return null;
        goalPopup.Object.IsOn = false;
        Astra.AcknowledgeCurrentMilestoneGate();
        yield return stalk.Co_Sink();
        RefreshAll();
    }
}
