using System.Numerics;
using Engine;

/// <summary>
/// While a screen covers the room, the hero stands where it leaves him room, alive although play waits. The HUD makes
/// way.
/// </summary>
public sealed class HeroInSight : Component
{
    /// <summary>Where he stands, on the canvas.</summary>
    public required Box place;
    public float zoom = 1.3f,
        seconds = 0.3f;

    /// <summary>The zoom in a wide window, where the hero stands in another place; 0 for the same zoom.</summary>
    public float wideZoom;

    /// <summary>Lights up behind him when he is glad.</summary>
    public Template? glory;

    Ref<Player> _hero;
    Ref<SceneObject> _shine;
    FigurePose _pose;
    bool _hasMovedCamera;

    static CameraController Camera => CameraController.Instance;
    static Together Shown => Game.Own<Together>();

    Figure? Figure => _hero.Now?.Renderer as Figure;

    /// <summary>Lets the hero cheer until the screen closes.</summary>
    public void Cheer()
    {
        Play("cheer");
        if (glory is null || Figure is not { } figure)
            return;
        SceneObject shine = Pool.Get(glory, figure.Object.Position);
        shine.UsesRealTime = true;
        foreach (Drawn drawn in AllOf(shine))
            drawn.order = figure.order - 1;
        _shine = shine;
    }

    protected override void Enabled()
    {
        if (FixedCanvasManager.InstanceOrNone is { } hud)
        {
            // Another screen like this one may have closed a moment ago, and still bring the HUD back.
            if (Shown.Screens.Count == 0 && !Game.Tweens.Has(hud.canvasGroup))
                Shown.HudAlpha = hud.canvasGroup.alpha;
            hud.FadeRootOnlyTo(0, seconds);
        }
        Shown.Screens.Add(this);
        if (GameManager.Instance.ActivePlayer is not { } hero)
            return;
        _hero = hero;
        Play("idle");
        MoveCamera(hero);
    }

    protected override void Update()
    {
        if (Figure is not { } figure || _pose.Clip is not { } clip)
            return;
        _pose.Time = clip.Inside(_pose.Time + Clock.StepSeconds);
        figure.HeldPose = _pose;
    }

    protected override void Disabled()
    {
        Shown.Screens.Remove(this);
        // A lesson that speaks by now has hidden the HUD, and brings it back.
        if (Shown.Screens.Count == 0 && TutorialManager.Instance.CurrentStep == TutorialStepType.None)
            FixedCanvasManager.InstanceOrNone?.FadeRootOnlyTo(Shown.HudAlpha, seconds);
        if (Figure is { } figure)
            figure.HeldPose = null;
        if (_shine.Now is { } shine)
        {
            // The pool's next user may want the light to rest in a pause.
            shine.UsesRealTime = false;
            Pool.Return(shine);
        }
        _hero = null;
        _shine = null;
        if (!_hasMovedCamera)
            return;
        _hasMovedCamera = false;
        if (!Camera.IsActive)
            return;
        Camera.isFollowing = true;
        Camera.RestoreZoom(seconds);
        if (Shown.Screens is [.., { _hero.Now: { } hero } newest])
            newest.MoveCamera(hero);
    }

    /// <summary>Shows the hero in his place, unless somebody else leads the camera.</summary>
    void MoveCamera(Player hero)
    {
        if (Camera.FixedWorldPosition is not null || !Camera.isFollowing)
            return;
        _hasMovedCamera = true;
        Game.Screens.Layout();
        float near = wideZoom > 0 && place.Object.Get<WhenWide>() is { IsWideNow: true } ? wideZoom : zoom;
        Vector2 way = place.AreaOnCanvas.Middle - new Vector2(CanvasFit.Width, CanvasFit.Height) / 2;
        Camera.MoveToWorldPosition(hero.Object.Position - way / Camera.UnitsPerCellAt(near), seconds);
        Camera.ZoomTo(near, seconds);
    }

    void Play(string clip)
    {
        if (Figure?.picture?.Figure?.Build?.Clips.TryGetValue(clip, out Clip? found) == true)
            _pose = new() { Clip = found };
    }

    static List<Drawn> AllOf(SceneObject shine)
    {
        List<Drawn> all = [];
        shine.GetAllInChildren(all);
        return all;
    }

    /// <summary>
    /// All such screens that are open, the newest last, and the HUD as it was before them. A karma card may open the
    /// board while its own screen is still there.
    /// </summary>
    sealed class Together
    {
        public List<HeroInSight> Screens { get; } = [];
        public float HudAlpha { get; set; } = 1;
    }
}
