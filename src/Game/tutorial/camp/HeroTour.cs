using System.Collections;
using Engine;
using Guide = TutorialBlockerUI.TutorialGuideType;
using Step = CampArrivalFlowManager.Step;

/// <summary>
/// The lesson on summoning heroes: the player draws pieces of the Archer in Zeriz's shop, and recruits this new hero.
/// If anything fails on the way, the lesson comes again at the next arrival.
/// </summary>
sealed class HeroTour : CampLesson
{
    const string StoneReason = "hero_pickup_tutorial";
    const float HeroLineSeconds = 1.2f,
        AnswerSeconds = 2;
    const int MostStepsToOpen = 10;
    const PlayerType Won = PlayerType.Archer;

    static PopupCanvasManager Hub => PopupCanvasManager.Instance;
    static FixedCanvasManager Hud => FixedCanvasManager.Instance;

    /// <summary>
    /// Whether the Archer has joined: in this lesson, on another device, or before the lesson was cut off.
    /// </summary>
    public static bool IsOwned => Save.GetCharacterProgress(Won).isUnlocked;

    public override TaughtLesson Record => TaughtLesson.Heroes;
    protected override int? MessageCount => 3;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        yield return Tours.Co_ClearCamp();
        yield return Co_Say(0);
        // The Archer may have joined on another device while the player read.
        Task<bool> told = HeroAnswers.Read(forceRefresh: true);
        yield return Wait.Ended(told, AnswerSeconds);
        if (!IsOwned)
            yield return Co_Summon(hold);
        if (!IsOwned)
        {
            Lessons.PendingHeroPickUp = true;
            Lessons.AbortTutorialSequenceForRetry();
            Log.Warning("[TutorialManager] HeroPickUp did not complete; tutorial re-armed for next camp entry.");
            yield break;
        }
        yield return Co_Say(2);
        Lessons.EndTutorialSequence();
        ShopManager shop = ShopManager.Instance;
        if (!shop.Boards.IsFetched)
            shop.Boards.Read(force: false).Watch("asking for the boards of prizes");
        Hud.RefreshCampPanelVisibility();
        CampArrivalFlowManager.Instance.Enqueue(
            Step.LimitedPackageAutoPopup,
            GameManager.Instance.Arrival.Packages.Co_PostHeroPickUpLimitedPackageAutoPopupStep
        );
    }

    IEnumerator Co_Say(int message)
    {
        Screen.ShowBlocker(fadesHud: true);
        yield return Words.Co_ShowAndWait(this, message, null);
        Words.HideLine();
    }

    IEnumerator Co_Summon(LessonHold hold)
    {
        yield return Tours.Co_Enter<ShopUI>(Screen, hold, Guide.ShopPoint, static shop => shop.Open());
        ShopUI shop = Popups.Get<ShopUI>();
        // Each account gets only one stone, however often the player comes this far.
        Task<bool> given = UserCurrencyManager.Instance.Currencies.Change(
            ItemIDType.CrystalStone,
            1,
            StoneReason,
            key: StoneReason
        );
        yield return Wait.Ended(given);
        if (given is not { IsCompletedSuccessfully: true, Result: true })
            Log.Warning("[Tutorial] the stone for the first hero was not given");
        shop.RefreshTutorialVisibility();
        yield return null;
        shop.ResetSummonScrollToTop();
        yield return Screen.Co_TapGuide(Guide.ShopHeroSummonTutorial);
        Screen.FadeOutBlocker();
        Task<bool> pull = ShopUI.TryCharacterFragmentSinglePullForTutorialAsync();
        yield return Wait.Ended(pull);
        GachaResultPopup? result = Hub.FindPopup<GachaResultPopup>();
        if (pull is not { IsCompletedSuccessfully: true, Result: true } || result is null)
        {
            Log.Warning("[Tutorial] the first hero was not drawn");
            yield return Tours.Co_Close(shop);
            yield break;
        }
        for (int steps = 0; steps < MostStepsToOpen && !result.IsOpen; steps++)
            yield return null;
        while (result.IsOpen)
            yield return null;
        yield return Tours.Co_Closed(result);
        yield return Tours.Co_Close(shop);
        yield return Co_Welcome(hold);
    }

    IEnumerator Co_Welcome(LessonHold hold)
    {
        CharacterSelectPopupUI heroes = Popups.Get<CharacterSelectPopupUI>();
        hold.Lead(heroes);
        Hub.OpenCharacterSelectPopup();
        yield return Tours.Co_Opened(heroes);
        heroes.controller.Select(Won);
        Screen.ShowBlocker(fadesHud: false);
        Words.Show(this, 1, null);
        Lessons.Taps.Lock(HeroLineSeconds);
        // Without this the message would already ask for a tap while taps don't count.
        Hub.systemMessageUI.StayFor(HeroLineSeconds);
        yield return Lessons.Taps.Co_Wait();
        Words.HideLine();
        if (!heroes.controller.IsUnlocked(Won))
            yield return Co_Recruit(heroes.controller);
        else
            Screen.FadeOutBlocker();
        // Only the server can say that the Archer has joined.
        if (!IsOwned)
        {
            Task<bool> told = HeroAnswers.Read(forceRefresh: true);
            yield return Wait.Ended(told);
        }
        yield return Tours.Co_Close(heroes);
    }

    static IEnumerator Co_Recruit(CharacterSelectUIController heroes)
    {
        // A player who has pressed the button while he read needs no hand that points there.
        if (!LessonScreen.Blocker.WasPressed(heroes.training.unlockButton))
            yield return Screen.Co_TapGuide(Guide.CharacterUnlockTutorial);
        Screen.FadeOutBlocker();
        Task<bool> unlock = heroes.TryUnlockSelectedCharacterForTutorialAsync(Won);
        yield return Wait.Ended(unlock);
        yield return null;
        while (Hub.FindPopup<GetHeroPopupUI>() is { IsOpen: true })
            yield return null;
    }
}
