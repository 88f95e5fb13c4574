using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Answers presses on buttons that don't take any yet, since they or their screen have only just appeared: the button
/// trembles. Otherwise the player would wonder whether the press was noticed at all.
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
            && locked.Object.GetInParents<PopupUI>() is not ({ IsOpen: false } or { AnswersEarlyPresses: true })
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
