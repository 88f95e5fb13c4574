using Engine;

/// <summary>
/// The canvas in front of everything, which outlives all scenes. It hides the screen while the game rebuilds what lies
/// behind. Covers, changes of scene, the names of places, results, prompts about the connection and the recovery of
/// forgotten covers have files of their own.
/// </summary>
public partial class TransitionCanvasManager : Singleton<TransitionCanvasManager>, INetworkPrompts
{
    const string TitleSceneName = OutGame.Boot.StartScene.Title;
    const int FrontOrder = 32767;

    /// <summary>Shown over a cover that has to wait.</summary>
    public Box? loadingMark;
    public Text? tutorialDebugText;
    public Text? versionCodeText;
    public WorldMapPopupUI? worldMapUI;

    /// <summary>How long results take to come and go.</summary>
    public float popupFadeDuration = 0.5f;

    InputAction? _debugKey;
    string? _cachedTutorialDebugText;
    bool _keepTitleCoveredUntilExplicitRelease;

    public void ShowLoadingMark() => Switch(loadingMark, true);

    public void HideLoadingMark() => Switch(loadingMark, false);

    public void UpdateTutorialDebugText(string text)
    {
        _cachedTutorialDebugText = text;
        if (tutorialDebugText is not null)
            tutorialDebugText.Value = text;
    }

    /// <summary>Ends the cover under which the title begins.</summary>
    public void ReleaseTitleBootCover(float fadeOutSeconds)
    {
        _keepTitleCoveredUntilExplicitRelease = false;
        if (_isCovered)
            Uncover(TransitionType.Fade, false, null, fadeOutSeconds);
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Game.Add<INetworkPrompts>(this);
        if (tutorialDebugText is not null)
        {
            tutorialDebugText.Object.IsOn = false;
            // A word for those who build the game.
            if (Game.Application.IsDeveloper)
                _debugKey = Game.Of<Input>().Add(this, "tutorial-text", Key.Digit8);
        }
        versionCodeText ??= Object.FindBelow("Text(VersionCode)")?.Get<Text>();
        if (versionCodeText is not null)
            versionCodeText.Value =
                "ver " + (typeof(TransitionCanvasManager).Assembly.GetName().Version?.ToString(3) ?? "?");
        RefreshCanvasBinding();
        HideLoadingReconnect();
        HideLoadingMark();
        PrepareCovers();
        if (FindTextGroup() is { } group)
            group.IsOn = false;
        if (TitleSceneTransitionHandoff.ConsumeStartCovered())
            HoldTitleCover();
    }

    protected override void Enabled()
    {
        Game.Scenes.Loaded += SceneLoaded;
        EventManager.Instance.OnRoomEnter += HandleRoomEnter;
    }

    protected override void Update()
    {
        if (_debugKey is { WasPressed: true } && tutorialDebugText is { } text)
        {
            text.Object.IsOn = !text.Object.IsOn;
            if (_cachedTutorialDebugText is { } known)
                text.Value = known;
        }
        TryRecoverStaleFadeCover();
        TryRecoverStaleScrollCover();
    }

    protected override void Disabled()
    {
        Game.Scenes.Loaded -= SceneLoaded;
        EventManager.Instance.OnRoomEnter -= HandleRoomEnter;
        StopTransition();
    }

    protected override void Destroyed()
    {
        if (Game.Find<INetworkPrompts>() == this)
            Game.Remove<INetworkPrompts>(this);
        base.Destroyed();
    }

    void SceneLoaded(string name)
    {
        RefreshCanvasBinding();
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

    void RefreshCanvasBinding()
    {
        if (Object.Get<Canvas>() is { } canvas)
            canvas.order = FrontOrder;
    }

    void Activate() => Object.IsOn = true;

    static void Switch(Component? part, bool isOn)
    {
        if (part is not null)
            part.Object.IsOn = isOn;
    }

    /// <summary>Whoever waited may fail, but the screen must open again.</summary>
    static void Tell(Action? waiting)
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
