using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using Guide = TutorialBlockerUI.TutorialGuideType;

/// <summary>
/// The lesson after the hero's first visit to Hazel: he opens a free box in Zeriz's shop, and puts on what is in it.
/// The player taps where the lesson points, and the lesson presses the buttons.
/// </summary>
sealed class WakingTour : CampLesson
{
    /// <summary>Key of a setting on this device, with the account that knows the free box.</summary>
    const string BoxKnown = "tutorial_box_known_";

    const float LongestReadSeconds = 5;

    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    /// <summary>
    /// Whether the player was told of the free box and has tapped it. Without the server the box stays closed, and he
    /// is only reminded of it the next time.
    /// </summary>
    static bool IsBoxKnown =>
        Game.Of<KeyValueStore>().Has(BoxKnown + AuthRuntimeContext.Uid) || Game.Of<KeyValueStore>().Has(BoxKnown);

    public override TaughtLesson Record => TaughtLesson.Waking;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        yield return Tours.Co_ClearCamp();
        Lessons.HideMilestone();
        FixedCanvasManager.Instance.RefreshCampPanelVisibility();
        SceneObject? zeriz = Find<Npc_Zeriz>(speaker);
        // The last line is said once there is something to wear, the others before.
        int last = messages.Length - 1;
        Screen.ShowBlocker(fadesHud: true);
        // A player who found the box closed the last time is only called back to it.
        for (int message = IsBoxKnown ? Math.Max(0, last - 1) : 0; message < last; message++)
            yield return Words.Co_ShowAndWait(this, message, zeriz);
        yield return Co_OpenShop(hold);
        yield return Co_PointAtBox();
        Task<List<EquipmentItem>?> drawn = GachaManager.Instance.RequestFreeGachaTutorial();
        yield return Wait.Ended(drawn);
        Screen.FadeOutBlocker();
        List<EquipmentItem> pieces = drawn is { IsCompletedSuccessfully: true, Result: { } found } ? found : [];
        // The box may have been opened before the lesson was cut off, or on another device, and then gives nothing now.
        if (pieces.Count == 0)
            yield return Wait.Ended(EquipmentManager.Instance.Read(), LongestReadSeconds);
        bool hasPiece = pieces.Count > 0 || Save.Server.equipment.Count > 0;
        // Only now: a player who is cut off before this draws again, and gets the same piece.
        if (hasPiece)
            Finish();
        yield return Co_ShowPieces(pieces);
        if (hasPiece)
            Tell("completed");
        yield return Tours.Co_Close(Hub.FindPopup<ShopUI>());
        if (!hasPiece)
        {
            Lessons.AbortTutorialSequenceForRetry();
            Log.Warning("[Tutorial] the free box gave no answer; the lesson comes again at the next visit");
            yield break;
        }
        // A player who has learnt this on another device meanwhile wears something already.
        if (!Save.Server.equipment.Exists(static piece => piece.isEquipped))
        {
            Screen.ShowBlocker(fadesHud: true);
            yield return Words.Co_ShowAndWait(this, last, zeriz);
            Words.HideLine();
            yield return Co_Wear(hold);
        }
        Lessons.EndTutorialSequence();
        GameManager game = GameManager.Instance;
        game.Run(game.Lessons.Co_CampEntryAfterDeathTutorial());
    }

    static IEnumerator Co_OpenShop(LessonHold hold)
    {
        Words.HideLine();
        yield return Tours.Co_Enter<ShopUI>(Screen, hold, Guide.ShopPoint, static shop => shop.Open());
        Screen.ShowBlocker(fadesHud: false);
    }

    static IEnumerator Co_PointAtBox()
    {
        KarmaManager.Instance.CommitDeathTutorialPendingPermanentsAsync().Watch("telling what Hazel gave");
        Tell("begin");
        yield return Screen.Co_TapGuide(Guide.ShopEquipmentPickUp);
        Game.Of<KeyValueStore>().SetInt(BoxKnown + AuthRuntimeContext.Uid, 1);
        Game.Of<KeyValueStore>().Flush();
        Screen.ShowBlocker(fadesHud: false);
    }

    void Finish()
    {
        Game.Of<KeyValueStore>().DeleteAll(BoxKnown);
        GameManager.Instance.LessonRecords.Finish(Record);
    }

    static IEnumerator Co_ShowPieces(List<EquipmentItem> pieces)
    {
        if (pieces.Count == 0)
            yield break;
        EquipGachaResultPopup result = Popups.Get<EquipGachaResultPopup>();
        result.ShowResults(pieces);
        yield return Tours.Co_Read(result);
    }

    /// <summary>Lets the player wear the piece from the box. It lies first in the bag, and is chosen already.</summary>
    static IEnumerator Co_Wear(LessonHold hold)
    {
        yield return Tours.Co_Enter<EquipUI>(Screen, hold, Guide.EquipPointTutorial, static bag => bag.Show());
        EquipUI bag = Popups.Get<EquipUI>();
        yield return Screen.Co_TapGuide(Guide.EquipPointTutorial2);
        // The button is lit together with the piece. A player who has pressed it needs no hand that points there, and a
        // key is pressed for nothing else.
        if (Game.Own<LastHand>().Now != Hand.Keys && !LessonScreen.Blocker.WasPressed(bag.equipButton))
            yield return Screen.Co_TapGuide(Guide.EquipPointTutorial3);
        bag.TryEquipSelectedItemForTutorial();
        yield return null;
        yield return Screen.Co_TapGuide(Guide.EquipPointTutorial4);
        yield return Tours.Co_Close(bag);
        Screen.FadeOutBlocker();
    }

    static void Tell(string status) =>
        AnalyticsEventManager.Instance.LogMirroredEvent(
            AnalyticsEvent.TutorialProgress,
            [
                AnalyticsParam.Of("tutorial_name", AnalyticsTutorialName.Other),
                AnalyticsParam.Of("step_key", "EquipmentPickUp"),
                AnalyticsParam.Of("step_status", status),
            ]
        );
}
