/*
 * Passes calls on this canvas to smaller classes on the same object, so callers need to know only
 * the canvas. Most of those classes are looked up with Object.Need when first used and then kept
 * in the property's own field, so related calls such as showing and hiding a result reach the same
 * object. The methods here mainly reorder arguments, fill in defaults or choose between two
 * inputs. Only the fade cover, the loading mark and the version text at the end are handled on the
 * canvas itself.
 */
using Engine;
using OutGame.Boot;

/// <summary>Members that other code calls here, and that only lead to smaller classes on the same canvas.</summary>
public partial class TransitionCanvasManager
{
    // Covers that nobody opens.

    public CoverWatch Watch => field ??= Object.Need<CoverWatch>();

    /// <summary>
    /// Returned by reference, so a caller that assigns to it changes the field in CoverWatch, not a
    /// copy.
    /// </summary>
    public ref float staleCoverAutoRecoverSeconds => ref Watch.staleCoverAutoRecoverSeconds;
    public ref float staleScrollCoverAutoRecoverSeconds => ref Watch.staleScrollCoverAutoRecoverSeconds;

    // Other scenes.

    public SceneChange Scene => field ??= Object.Need<SceneChange>();

    /// <inheritdoc cref="SceneChange.Begin"/>
    public void TransitionToScene(
        TransitionType type,
        string sceneName,
        float holdSeconds = 0,
        bool flip = false,
        Action? beforeActivate = null,
        Action? afterActivate = null,
        bool keepCovered = false,
        float duration = -1
    ) => Scene.Begin(sceneName, type, holdSeconds, beforeActivate, afterActivate, keepCovered, duration);

    public void BeginScenePreload(string sceneName) => Scene.Prepare(sceneName);

    /// <summary>
    /// The TitleCover is looked up on each call and not kept, unlike the classes that have their
    /// own property here.
    /// </summary>
    public void ReleaseTitleBootCover(float fadeOutSeconds) => Object.Need<TitleCover>().Open(fadeOutSeconds);

    // Results.

    public ResultFlow Results => field ??= Object.Need<ResultFlow>();
    public ResultPanel resultPanel => Results.panel;

    public bool IsResultPanelVisible() => Results.IsShown;

    /// <summary>
    /// Only the list that fits the outcome is handed on, and null becomes an empty list: a defeat
    /// with null defeatRewards shows no rewards, even if victoryRewards is filled. The order of the
    /// actions changes on the way, as Results.Show takes onConfirm before preAction and postAction.
    /// Nothing is returned, so the caller isn't told whether the result was accepted.
    /// </summary>
    public void ShowResultWithTransition(
        bool isVictory,
        List<RewardPopup.RewardItemData>? victoryRewards,
        List<RewardPopup.RewardItemData>? defeatRewards,
        Action? preAction = null,
        Action? postAction = null,
        Action? onConfirm = null,
        ResultBoardSnapshot boardSnapshot = default
    ) =>
        Results.Show(
            new RunResult(isVictory, (isVictory ? victoryRewards : defeatRewards) ?? [])
            {
                Board = boardSnapshot.OrInPlay(),
            },
            onConfirm,
            preAction,
            postAction
        );

    public void ShowBorderBlockadeResultWithTransition(
        BorderBlockadeService.ScoreResult? scoreResult,
        Action? preAction = null,
        Action? postAction = null,
        Action? onConfirm = null,
        ResultBoardSnapshot boardSnapshot = default
    )
    {
        // Without a score nothing is shown and none of the three actions is handed on, so a caller
        // must not rely on onConfirm or postAction to continue in that case.
        if (scoreResult is not null)
            Results.Show(
                new RaidResult(scoreResult) { Board = boardSnapshot.OrInPlay() },
                onConfirm,
                preAction,
                postAction
            );
    }

    /// <summary>False while another result is shown.</summary>
    public bool ShowMoonEventResultWithTransition(
        int score,
        int perfect,
        int good,
        int miss,
        Action? preAction,
        Action? onConfirm,
        Item? rewardItem,
        int rewardAmount
    ) =>
        Results.Show(
            new SongResult(score, perfect, good, miss) { Reward = (rewardItem, rewardAmount) },
            onConfirm,
            preAction
        );

    public void HideResultWithTransition(Action? midAction = null, Action? postAction = null) =>
        Results.Hide(midAction, postAction);

    /// <summary>
    /// Unlike HideResultWithTransition, this takes a single action, which has to carry on whatever
    /// follows the hidden result.
    /// </summary>
    public void HideResultUnderCircle(Action onHidden, bool returnToCamp = false) =>
        Results.HideUnderCover(onHidden, returnToCamp);

    public void JustHideResultUI(Action? postAction = null) => Results.HideAlone(postAction);

    public void CoverForCampReturn(Action onCovered) => Results.CoverForCampReturn(onCovered);

    /// <summary>
    /// The same as HideResultWithTransition without a postAction, so both names leave a result in
    /// one way.
    /// </summary>
    public void ExitMoonEventResult(Action midAction) => Results.Hide(midAction);

    // The story that a new player sees first.

    public FirstOpening Opening => field ??= Object.Need<FirstOpening>();
    public bool IsFirstRunOpeningPlaying => Opening.IsPlaying;
    public bool IsFirstRunOpeningPending => Opening.IsPending;
    public bool HasPlayedFirstRunOpening => Opening.HasPlayed;
    public bool WasFirstRunOpeningSkipped => Opening.WasSkipped;
    /// <summary>
    /// A plain copy, unlike the recovery times above: it can be read here but not set.
    /// </summary>
    public float FirstRunOpeningSkipBgmSeekTime => Opening.firstRunOpeningSkipBgmSeekTime;
    public FirstCharacterSelectPopupController? FirstCharacterSelectController => Opening.Choice;

    /// <summary>Neither parameter changes anything: the story lies in front of all covers.</summary>
    public bool TryPlayFirstRunOpening(TransitionType uncoverType, bool flip) => Opening.TryPlay();

    public void OnFirstRunOpeningAnimationComplete() => Opening.EndFilm();

    // Where the hero is.

    public PlaceAnnouncement Place => field ??= Object.Need<PlaceAnnouncement>();
    public bool IsStageAnnouncementVisible => Place.IsVisible;

    /// <summary>
    /// Uses RoomType.Empty for callers that have no room to name. A holdSeconds of -1 goes on
    /// unchanged, and Place.Tell decides what it means.
    /// </summary>
    public void AnnounceStageLocation(StageType stageType, string floorLabel, float holdSeconds = -1) =>
        Place.Tell(stageType, RoomType.Empty, floorLabel, holdSeconds);

    public void AnnounceStageLocation(
        StageType stageType,
        RoomType roomType,
        string floorLabel,
        float holdSeconds = -1
    ) => Place.Tell(stageType, roomType, floorLabel, holdSeconds);

    public void FlushPendingStageAnnounce() => Place.TellWaiting();

    /// <summary>
    /// The action is handed to CallBack as soon as TellLine returns, within the same call. It
    /// doesn't mark the moment when the text has gone from the screen.
    /// </summary>
    public void ShowTransitionText(string locationName, Action? onComplete)
    {
        Place.TellLine(locationName);
        CallBack(onComplete);
    }

    /// <summary>
    /// Place gets both key and fallback and picks the text. As in the overload above, onComplete
    /// follows at once.
    /// </summary>
    public void ShowTransitionText(string? key, string? fallback, Action? onComplete)
    {
        Place.TellLine(key, fallback);
        CallBack(onComplete);
    }

    public void SetLocationTextGroupCanvasHiddenForDailyGiftPopup(bool hidden) => Place.HideBehindGift(hidden);

    public void HideLocationTextGroupImmediate() => Place.Hide();

    // About the connection.

    public NetworkPrompts Prompts => field ??= Object.Need<NetworkPrompts>();
    public bool IsNetworkDisconnectOpen => Prompts.IsNetworkDisconnectOpen;

    /// <summary>
    /// Passes null for message and button text, which leaves the wording to the prompt.
    /// </summary>
    public bool TryShowNetworkDisconnect(string reason, Func<Task> onConfirmAsync) =>
        Prompts.TryShowNetworkDisconnect(reason, null, null, onConfirmAsync);

    public bool TryShowNetworkDisconnect(string reason, Action? onConfirm) =>
        Prompts.TryShowNetworkDisconnect(reason, onConfirm);

    public bool TryShowNetworkDisconnect(string reason, string? message, string? buttonText, Action? onConfirm) =>
        Prompts.TryShowNetworkDisconnect(reason, message, buttonText, onConfirm);

    /// <summary>
    /// Goes straight to the overlay, and does nothing if there is none.
    /// </summary>
    public void HideNetworkDisconnect() => Prompts.networkDisconnectOverlay?.Hide();

    public bool TryShowLoadingReconnect(string caller) => Prompts.TryShowLoadingReconnect(caller);

    public void HideLoadingReconnect() => Prompts.HideLoadingReconnect();

    // What else lies on this canvas.

    public required WorldMapPopupUI worldMapUI;

    public Text tutorialDebugText => Object.Need<LessonLabel>().tutorialDebugText;

    /// <summary>
    /// Writes through tutorialDebugText, so the LessonLabel is looked up again for each update.
    /// </summary>
    public void UpdateTutorialDebugText(string text) => tutorialDebugText.Value = text;

    // Nobody here calls these.

    /// <summary>Makes the screen dark, but doesn't change whether it counts as covered.</summary>
    public void EnforceFadeCoverSilent()
    {
        // Slightly below 1, so that a fade that ends just short of it through rounding still
        // counts as dark: 0.9995 is left alone, 0.95 is darkened.
        const float Opaque = 0.999f;
        Activate();
        // A missing fade effect fails this pattern too, so Darken also runs when FindExactly
        // returns null.
        if (FindExactly(TransitionType.Fade) is not { IsShown: true, Value: >= Opaque })
            Darken();
    }

    /// <summary>Shown over a cover that has to wait.</summary>
    public required Box loadingMark;
    public required Text versionCodeText;

    /// <summary>Changes nothing: results come and go as their own screens say.</summary>
    public float popupFadeDuration = 0.5f;

    public void ShowLoadingMark()
    {
        // Written each time before the mark is turned on, so the text is never seen with an old
        // value.
        versionCodeText.Value = "ver " + Application.Version;
        loadingMark.Object.IsOn = true;
    }

    /// <summary>
    /// Must follow ShowLoadingMark once the wait is over: WhoNeedsCover takes an active mark as a
    /// reason to keep the cover, so a mark left on stops a forgotten cover from being opened
    /// automatically.
    /// </summary>
    public void HideLoadingMark() => loadingMark.Object.IsOn = false;
}
