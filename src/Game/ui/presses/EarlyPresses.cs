using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Keeps presses from buttons that the player can't have seen yet, since they or their screen have only just appeared.
/// The button trembles. Otherwise he would wonder whether the press was noticed at all.
/// </summary>
public sealed class EarlyPresses
{
    const float TrembleSeconds = 0.45f,
        TrembleDegrees = 5;

    public EarlyPresses()
    {
        Game.Of<Input>().PointerDown += Press;
        Game.Current.Screens.CameTooEarly += Tremble;
    }

    /// <summary>
    /// To be called when a button gets another meaning, or comes to where another one was. The second click of a double
    /// click would otherwise buy, leave or replace what nobody has read about.
    /// </summary>
    /// <param name="newSince">In real time; by default now.</param>
    public static void KeepFrom(Button button, double? newSince = null) =>
        button.DeafUntil = Math.Max(button.DeafUntil, (newSince ?? button.Clock.RealTime) + ShownSince.UnseenSeconds);

    public static void Tremble(Component button)
    {
        Game.Current.Tweens.Kill(button, atEnd: true);
        button.Shake(TrembleDegrees, TrembleSeconds).InRealTime();
    }

    static void Press(int pointer, Vector2 place)
    {
        if (
            Game.Current.Screens.Under(place)?.GetInParents<Button>()
                is { isPressable: true, CanBePressed: false } locked
            // A popup that is on its way out has taken its press already.
            && locked.Object.GetInParents<PopupUI>()
                is not ({ IsOpen: false } or { Hearing: PopupHearing.GuardsItself })
        )
            locked.Run(Co_Answer(locked));
    }

    /// <summary>The press itself may unlock a popup that has just opened, and counts then.</summary>
    static IEnumerator Co_Answer(Button pressed)
    {
        yield return null;
        if (!pressed.CanBePressed)
            Tremble(pressed);
    }
}
