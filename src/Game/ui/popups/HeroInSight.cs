using System.Numerics;
using Engine;

/// <summary>
/// On a screen that covers the room but shows the hero in a free place. He keeps moving there although the game is
/// paused, and the HUD is hidden.
/// </summary>
public sealed class HeroInSight : Component
{
    /// <summary>Where the hero is shown on the screen.</summary>
    public required Box place;
    public float zoom = 1.3f,
        seconds = 0.3f;

    /// <summary>The zoom in a wide window, where the hero stands in another place; 0 for the same zoom.</summary>
    public float wideZoom;

    Ref<Player> _hero;
    Ref<SceneObject> _shine;
    FigurePose _pose;
    bool _hasMovedCamera;

    static CameraController Camera => CameraController.Instance;
    static Together Shown => Game.Own<Together>();

    Figure? Figure => _hero.Now?.Renderer as Figure;

    /// <summary>Lets the hero cheer until the screen closes.</summary>
    /// <param name="glory">The light behind him.</param>
    public void Cheer(Template glory)
    {
        Play("cheer");
        if (Figure is not { } figure)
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
            // If such a screen has just closed, the HUD is still fading in, and isn't as it was before.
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
        // A lesson that has begun meanwhile hides the HUD, and brings it back itself.
        if (Shown.Screens.Count == 0 && TutorialManager.Instance.CurrentStep == TutorialStepType.None)
            FixedCanvasManager.InstanceOrNone?.FadeRootOnlyTo(Shown.HudAlpha, seconds);
        if (Figure is { } figure)
            figure.HeldPose = null;
        if (_shine.Now is { } shine)
        {
            // Restored for the pool, since the next user of the light may want it to stop in a pause.
            shine.UsesRealTime = false;
            Pool.Return(shine);
        }
        _hero = null;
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

    /// <summary>Moves the camera so that the hero is seen in his place, unless something else leads it.</summary>
    void MoveCamera(Player hero)
    {
        if (Camera.FixedWorldPosition is not null || !Camera.isFollowing)
            return;
        _hasMovedCamera = true;
        Game.Screens.Layout();
        float near = wideZoom > 0 && place.Object.Get<WhenWide>() is { IsWideNow: true } ? wideZoom : zoom;
        Vector2 way = place.AreaOnCanvas.Middle - CanvasFit.Middle;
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
