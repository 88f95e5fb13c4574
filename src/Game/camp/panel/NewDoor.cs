using System.Collections;
using Engine;

/// <summary>Lets a new door pop up and shine for a moment. A door that beckons goes on shining.</summary>
public sealed class NewDoor : Component
{
    const float GrowSeconds = 0.16f,
        SettleSeconds = 0.09f,
        ShineSeconds = 2,
        Least = 0.6f,
        Most = 1.1f;

    public required Box face,
        rays;

    /// <summary>False for doors behind which there is nothing yet when they are new.</summary>
    public bool shines = true;

    Routine? _showing;
    bool _beckons;

    public void Show() => _showing = Run(Co_Show());

    public void Beckon(bool isOn)
    {
        _beckons = isOn;
        if (_showing is not { HasEnded: false })
            rays.Object.IsOn = isOn;
    }

    IEnumerator Co_Show()
    {
        try
        {
            rays.Object.IsOn = shines || _beckons;
            face.Object.LocalScale = new(Least);
            yield return face.Object.ScaleTo(Most, GrowSeconds).InRealTime();
            yield return face.Object.ScaleTo(1, SettleSeconds).InRealTime();
            yield return Wait.RealSeconds(ShineSeconds);
        }
        finally
        {
            // The door may be hidden while it pops up, and would go on growing.
            Game.Tweens.Kill(face.Object);
            face.Object.LocalScale = new(1);
            rays.Object.IsOn = _beckons;
        }
    }
}
