using Engine;

/// <summary>
/// The canvas in front of everything, which outlives all scenes. It hides the screen while the game rebuilds what lies
/// behind. Covers, changes of scene and the recovery of forgotten covers have files of their own.
/// </summary>
public partial class TransitionCanvasManager : Singleton<TransitionCanvasManager>
{
    const string TitleSceneName = OutGame.Boot.StartScene.Title;
    internal const int FrontOrder = 32767;

    /// <summary>Shown over a cover that has to wait.</summary>
    public required Box loadingMark;

    /// <summary>Tells developers which lesson runs.</summary>
    public required Text tutorialDebugText;
    public required Text versionCodeText;
    public required WorldMapPopupUI worldMapUI;

    InputAction? _debugKey;
    bool _keepTitleCoveredUntilExplicitRelease;

    public void HideLoadingMark() => loadingMark.Object.IsOn = false;

    public void UpdateTutorialDebugText(string text) => tutorialDebugText.Value = text;

    /// <summary>Opens the cover that hides the title until it is ready.</summary>
    public void ReleaseTitleBootCover(float fadeOutSeconds)
    {
        _keepTitleCoveredUntilExplicitRelease = false;
        if (IsCovered)
            Uncover(TransitionType.Fade, duration: fadeOutSeconds);
    }

    internal void Activate() => Object.IsOn = true;

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        tutorialDebugText.Object.IsOn = false;
        if (Game.Application.IsDeveloper)
            _debugKey = Game.Of<Input>().Add(this, "tutorial-text", Key.Digit8);
        versionCodeText.Value = "ver " + Application.Version;
        HideLoadingMark();
        PrepareCovers();
        if (TitleSceneTransitionHandoff.ConsumeStartCovered())
            HoldTitleCover();
    }

    protected override void Enabled()
    {
        Game.Scenes.Loaded += SceneLoaded;
        EventManager.Instance.OnRoomEnter += RoomEntered;
    }

    protected override void Update()
    {
        if (_debugKey is { WasPressed: true })
            tutorialDebugText.Object.IsOn = !tutorialDebugText.Object.IsOn;
        TryRecoverStaleFadeCover();
        TryRecoverStaleScrollCover();
    }

    protected override void Disabled()
    {
        Game.Scenes.Loaded -= SceneLoaded;
        EventManager.Instance.OnRoomEnter -= RoomEntered;
        StopTransition();
    }

    void SceneLoaded(string name)
    {
        if (name == TitleSceneName)
        {
            TitleSceneTransitionHandoff.Clear();
            HoldTitleCover();
        }
        else
            _keepTitleCoveredUntilExplicitRelease = false;
    }

    void HoldTitleCover()
    {
        EnsureFadeCover();
        _keepTitleCoveredUntilExplicitRelease = true;
    }

    void RoomEntered(Room room)
    {
        worldMapUI.Close();
        tutorialDebugText.Object.IsOn = false;
    }

    /// <summary>Calls an action that has waited for a cover. If it fails, the cover must still open.</summary>
    internal static void CallBack(Action? waiting)
    {
        try
        {
            waiting?.Invoke();
        }
        catch (Exception problem)
        {
            Log.Error("[TransitionCanvasManager] whoever waited for a cover failed", problem);
        }
    }
}
