using System.Collections;
using Engine;
using OutGame.Ads;
using OutGame.Analytics;

/// <summary>
/// Lets the player choose what becomes of a fallen hero: he rises for free, rises for gems, or the run is given up.
/// Each choice has a number, so that a late result of an older choice is ignored.
/// </summary>
public sealed class ResurrectPopupController : Component
{
    public const float AD_REVIVE_HP_RATIO = 0.1f,
        GEM_REVIVE_HP_RATIO = 0.2f,
        AD_REVIVE_INVULN_SEC = 2,
        GEM_REVIVE_INVULN_SEC = 2;

    /// <summary>How long at most the player may look around before the hero's safe time begins to run.</summary>
    const float LookSeconds = 1.5f;

    const string Reason = "Revive";
    const float CellsOfLight = ReviveBlast.RESURRECTION_AREA_GRID_RADIUS * 2 + 2;

    public required ResurrectPopupUI view;

    /// <summary>The number of the newest choice.</summary>
    int _choice;
    SlowWait? _wait;

    /// <summary>The player has chosen to rise, and the hero hasn't yet.</summary>
    bool _isReviveFlowInProgress;

    /// <summary>The server is being asked for the gems.</summary>
    bool _isSpending;

    /// <summary>Gems were paid for this death, but haven't revived the hero yet.</summary>
    bool _isPaid;

    /// <summary>True while the question is open, or its answer is on the way.</summary>
    public bool IsUnderWay =>
        _isReviveFlowInProgress || view is { Object.IsActive: true } or { Stage: PopupStage.Arriving };

    /// <summary>The hero who may rise. He counts as dead (IsDie) only once the player has given up.</summary>
    static Player? Fallen => GameManager.Instance.ActivePlayer is { IsDie: false } hero ? hero : null;

    public static int GEM_REVIVE_COST => Game.Of<Content>().Get<Economy>(Economy.ResourceName).revivePrice;
    static Price Price => new(ItemIDType.StarGem, GEM_REVIVE_COST);

    public void Open()
    {
        const string Ask = "popup.revive_ask";
        EndChoice();
        UpdateUI();
        // The first time it says that this is new, or players would think that they had missed it at an earlier defeat.
        view.ask.Show(ToldBefore.TryKeep(Ask) ? $"{Ask}.first" : Ask);
        view.Open();
    }

    protected override void Created()
    {
        // Only one of these two is seen. The log has their names.
        view.AdReviveButton.Clicked += () => ReviveForAd("OnAdReviveClicked").Watch("rising for an advertisement");
        view.AdFreeReviveButton.Clicked += () => ReviveForAd("OnAdFreeReviveClicked").Watch("rising for nothing");
        view.GemReviveButton.Clicked += () => OnGemReviveClicked().Watch("rising for gems");
        view.GiveUpButton.Clicked += OnGiveUpClicked;
    }

    /// <summary>Keeps the light on the hero, even when the size of the window changes.</summary>
    protected override void LateUpdate()
    {
        if (view.IsOpen && Fallen is { } hero)
            Light(hero);
    }

    async Task ReviveForAd(string flow)
    {
        if (!TryBegin(flow))
            return;
        int choice = _choice;
        bool isEarned = await AdsManager.Earn(AdPlacement.Revive);
        if (!IsStill(choice))
            return;
        if (isEarned)
            ReviveForNothing();
        else
            AskAgain();
    }

    /// <summary>Looks for the hero before it asks for the gems, or they could be spent for nothing.</summary>
    async Task OnGemReviveClicked()
    {
        if (_isReviveFlowInProgress || Fallen is null)
            return;
        int choice = BeginChoice();
        if (!_isPaid)
        {
            bool canPay = await Price.CanBePaid(isUnheard: CurrencyPurse.IsUnheard(Price, Reason));
            if (!IsStill(choice))
                return;
            if (!canPay)
            {
                EndChoice();
                UpdateUI();
                return;
            }
            await Pay();
        }
        if (!IsStill(choice))
            return;
        if (!_isPaid)
            AskAgain();
        else if (!Revive(GEM_REVIVE_HP_RATIO, GEM_REVIVE_INVULN_SEC, "gem"))
            Fail("revive_failed_retry");
    }

    /// <summary>Takes the gems, or tells the player why not.</summary>
    async Task Pay()
    {
        view.Close();
        _wait = new SlowWait(0);
        _isSpending = true;
        try
        {
            _isPaid = await UserCurrencyManager.Instance.Currencies.Spend(Price, Reason);
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error("[revive] gems could not be spent", problem);
            Tell("revive_failed_retry");
        }
        finally
        {
            _isSpending = false;
        }
    }

    /// <summary>Works at any time except while the server is asked for gems, which would be lost.</summary>
    void OnGiveUpClicked()
    {
        if (_isSpending)
            return;
        EndChoice();
        view.Close();
        _isPaid = false;
        Fallen?.ForceKill();
    }

    bool TryBegin(string flow)
    {
        if (!ReviveAds.IsLeft)
        {
            Log.Warning($"[Ads][Revive] {flow} blocked — per-run revive ad already used");
            Tell("revive_failed_retry");
            UpdateUI();
            return false;
        }
        if (_isReviveFlowInProgress)
            return false;
        BeginChoice();
        return true;
    }

    void ReviveForNothing()
    {
        if (!Revive(AD_REVIVE_HP_RATIO, AD_REVIVE_INVULN_SEC, ShopManager.Ads is null ? "free_ad" : "ad"))
        {
            Log.Warning("[Ads][Revive] HandleReviveAdReward failed — active player missing");
            AskAgain();
            return;
        }
        ReviveAds.Use();
    }

    /// <param name="kind">For reports.</param>
    /// <returns>False when there is nobody to revive.</returns>
    bool Revive(float ratio, float safeSeconds, string kind)
    {
        if (Fallen is not { } hero)
            return false;
        EndChoice();
        _isPaid = false;
        view.Close();
        hero.Resurrect(HealthAfter(ratio, hero), safeSeconds);
        // The popup hides how little time is left, and he would have paid for nothing.
        foreach (Enemy foe in GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [])
            (foe as EnemyBoss)?.Time.LeaveAtLeast(LookSeconds + safeSeconds);
        hero.Run(Co_StaySafe(hero, safeSeconds));
        try
        {
            ReviveBlast.Strike(hero);
            hero.PlayResurrectionEffect();
        }
        catch (Exception problem)
        {
            Log.Warning(
                "[ResurrectPopupController] Resurrection side effect failed after revive: "
                    + $"{problem.GetType().Name}: {problem.Message}"
            );
        }
        AnalyticsEventManager.Instance.LogMirroredEvent(
            AnalyticsEvent.Revive,
            [AnalyticsParam.Of("revive_type", kind)]
        );
        return true;
    }

    /// <summary>
    /// Lets the hero's safe time begin with the player's first press. Until the popup was gone he couldn't see who
    /// stands beside the hero, and needs a moment to decide where to go.
    /// </summary>
    IEnumerator Co_StaySafe(Player hero, float seconds)
    {
        yield return Wait.While(() => view.Object.IsActive);
        hero.ApplyInvincibilityWithBlink(seconds);
        double seenAt = Clock.RealTime,
            end = Clock.Time + LookSeconds;
        RestingHands hands = Game.Own<RestingHands>();
        yield return Wait.While(() => hands.PressedAt <= seenAt && !Clock.IsOver(end));
        hero.ApplyInvincibilityWithBlink(seconds);
    }

    static int HealthAfter(float ratio, Player hero) => Math.Max(1, (int)MathF.Ceiling(ratio * hero.MaxHp));

    int BeginChoice()
    {
        _isReviveFlowInProgress = true;
        SetButtonsInteractable(false);
        return ++_choice;
    }

    bool IsStill(int choice) => _isReviveFlowInProgress && choice == _choice && IsAlive;

    void EndChoice()
    {
        _isReviveFlowInProgress = false;
        _wait?.Dispose();
    }

    void Fail(string message)
    {
        Tell(message);
        AskAgain();
    }

    /// <summary>Whoever has another screen open by now, such as the settings, is asked once it is closed.</summary>
    void AskAgain()
    {
        EndChoice();
        UpdateUI();
        if (UIManager.Instance.CurrentOpenPopup is null)
            view.Open();
    }

    // Shown in front of the popup, which would hide a message in the world.
    static void Tell(string message) => SystemMessages.Refuse(message, SystemMessages.ShortSeconds);

    void UpdateUI()
    {
        SetButtonsInteractable(true);
        bool isAdNeeded = ShopManager.Ads is not null;
        view.AdReviveButton.Object.IsOn = isAdNeeded;
        view.AdFreeReviveButton.Object.IsOn = !isAdNeeded;
        view.AdButtonVisual?.Object.IsOn = isAdNeeded;
        view.AdFreeButtonVisual?.Object.IsOn = !isAdNeeded;
        view.GemPriceLabel.Value = $"{(_isPaid ? 0 : GEM_REVIVE_COST)}";
        if (Fallen is not { } hero)
            return;
        view.small.Show(AD_REVIVE_HP_RATIO, HealthAfter(AD_REVIVE_HP_RATIO, hero), (int)hero.MaxHp);
        view.large.Show(GEM_REVIVE_HP_RATIO, HealthAfter(GEM_REVIVE_HP_RATIO, hero), (int)hero.MaxHp);
        Light(hero);
    }

    void Light(Player hero)
    {
        if (Game.Drawing.Camera is { } camera)
            view.Light(
                camera.ToCanvas(hero.Object.NeedInChildren<FallSigns>().Place),
                CellsOfLight * camera.UnitsPerCell
            );
    }

    void SetButtonsInteractable(bool areFree)
    {
        bool isFreeLeft = areFree && ReviveAds.IsLeft;
        view.AdReviveButton.isPressable = view.AdFreeReviveButton.isPressable = isFreeLeft;
        view.GemReviveButton.isPressable = areFree;
    }
}
