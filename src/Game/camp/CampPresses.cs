using System.Numerics;
using Engine;

/// <summary>
/// Sends the hero to the person or thing in the camp that the player clicks or taps. A click on the ground sends him
/// there too. Whatever is under the mouse gets an outline and shows its name.
/// </summary>
public sealed class CampPresses : Component
{
    /// <summary>How far a finger may move before its tap becomes a swipe, in canvas units.</summary>
    const float Trembles = 24;
    const float RimWidth = 5;

    public Color rim = Color.White;

    (int Finger, Vector2 Place, Grid Thing)? _press;

    /// <summary>The place of the mouse; null while the player steers with keys.</summary>
    Vector2? _mouse;

    /// <summary>The place in the world where things were last looked for; null while none can be pressed.</summary>
    Vector2? _lookedAt;
    Sprite? _rimmed;
    NamedFeature? _named;

    Camera Camera => Game.Drawing.Camera!; // The only scene with this component has a camera.

    static bool MayPress =>
        GameManager.Instance.CurrentState == GameManager.GameState.Camp
        && InputLocks.IsFloorFree
        && !TutorialManager.Instance.IsRunningSequence;

    protected override void Enabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Press;
        input.PointerMoved += Move;
        input.PointerUp += LetGo;
        input.PointerLost += Lose;
        Game.Of<PlayerInputAction>().Pressed += PressKey;
    }

    protected override void Disabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Press;
        input.PointerMoved -= Move;
        input.PointerUp -= LetGo;
        input.PointerLost -= Lose;
        Game.Of<PlayerInputAction>().Pressed -= PressKey;
        _press = null;
        Rim(null);
    }

    protected override void LateUpdate()
    {
        if (_mouse is not { } mouse || !MayPress)
        {
            Rim(null);
            _lookedAt = null;
            return;
        }
        Vector2 place = Camera.ToWorld(mouse);
        if (place == _lookedAt)
            return;
        _lookedAt = place;
        Rim(Find(mouse));
    }

    void Press(int finger, Vector2 place)
    {
        _press = null;
        if (!MayPress || !ScreenPresses.MayBegin || Game.Screens.Covers(place))
            return;
        // Behind the words the hero only walks, as in a run: nobody has seen what else is there.
        Grid? thing = WorldSpaceCanvasRoot.Instance.TryHideSpeechBubbleAt(place) ? null : Find(place);
        if (thing is null)
            SeenThings.SceneryAt(Camera.ToWorld(place))?.Try(Camera.ToWorld(place));
        if (thing is null && finger == InputEvent.Mouse)
            thing = GroundAt(place);
        if (thing is not null)
            _press = (finger, place, thing);
    }

    Grid? GroundAt(Vector2 place) =>
        GridRepository.Instance.CellAt(Camera.ToWorld(place)) is { IsFree: true } cell ? cell : null;

    void Move(int finger, Vector2 place)
    {
        if (finger == InputEvent.Mouse)
            _mouse = place;
        if (_press is { } press && press.Finger == finger && Vector2.Distance(press.Place, place) > Trembles)
            _press = null;
    }

    void LetGo(int finger, Vector2 place)
    {
        // A quick swipe may end far away without any move in between.
        Move(finger, place);
        if (_press is not { } press || press.Finger != finger)
            return;
        _press = null;
        if (!MayPress || GameManager.Instance.ActivePlayer is not { } hero)
            return;
        // He needn't walk to a shut portal to hear why it is shut.
        if (press.Thing.GridCovers.OfType<KarmaShopPortal>().FirstOrDefault() is { IsOpen: false } shut)
            shut.Interact(hero);
        else
            hero.thisController.Use(press.Thing);
    }

    void Lose(int finger) => _press = null;

    void PressKey()
    {
        _mouse = null;
        if (MayPress)
            CampKeys.Tell();
    }

    void Rim(Grid? thing)
    {
        Sprite? seen = thing is null ? null : SeenThings.LookOf(thing);
        if (seen == _rimmed)
            return;
        if (_rimmed is { IsAlive: true } before)
            before.outlineWidth = 0;
        _rimmed = seen;
        if (seen is not null)
        {
            seen.outlineWidth = RimWidth;
            seen.outlineColor = rim;
        }
        _named?.IsPointedAt = false;
        _named = thing?.GridEntity as NamedFeature;
        _named?.IsPointedAt = true;
    }

    /// <summary>The cell of the thing that is seen at that place.</summary>
    Grid? Find(Vector2 place) =>
        SeenThings.At(Camera.ToWorld(place)) is { } found && !Game.Screens.Covers(place) ? found : null;
}
