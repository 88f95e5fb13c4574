using System.Numerics;
using Engine;

/// <summary>
/// A button that hears nothing until the player can have read what it is about, and fills with its colour meanwhile.
/// Whoever presses it before sees it tremble.
/// </summary>
public sealed class FillingButton : Component
{
    const float TrembleSeconds = 0.45f,
        TrembleDegrees = 5,
        MouseRests = 40;

    /// <summary>Lies over the face of the button, as far as it hasn't filled.</summary>
    public required Image shade;

    Vector2 _mouseAt;

    /// <summary>From 0 to 1.</summary>
    public float Filled
    {
        get => 1 - shade.filled;
        set => shade.filled = 1 - value;
    }

    /// <summary>
    /// Whether the mouse has come here since the button is there. Then a press is meant for it, while a thumb may still
    /// tap there as in a fight.
    /// </summary>
    public bool IsPointedAt
    {
        get
        {
            Vector2 mouse = Game.Of<Input>().MousePlace;
            return Game.Own<LastHand>().Now == Hand.Mouse
                && Vector2.Distance(mouse, _mouseAt) > MouseRests
                && LiesAt(mouse);
        }
    }

    public void Tremble()
    {
        Game.Tweens.Kill(this);
        this.Shake(TrembleDegrees, TrembleSeconds).InRealTime();
    }

    protected override void Enabled()
    {
        Input input = Game.Of<Input>();
        _mouseAt = input.MousePlace;
        input.PointerDown += Answer;
        // Below the words of the button.
        shade.Object.Place = 0;
    }

    protected override void Disabled()
    {
        Game.Of<Input>().PointerDown -= Answer;
        Game.Tweens.Kill(this);
        Object.LocalAngle = 0;
    }

    void Answer(int pointer, Vector2 place)
    {
        if (Filled < 1 && LiesAt(place))
            Tremble();
    }

    bool LiesAt(Vector2 place) => Object.Need<Box>().AreaOnCanvas.Contains(place);
}
