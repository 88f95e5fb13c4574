using System.Collections;
using Engine;

/// <summary>A door that has just opened pops up, and shines for a moment.</summary>
public sealed class NewDoor : Component
{
    const float GrowSeconds = 0.16f,
        SettleSeconds = 0.09f,
        ShineSeconds = 2,
        Least = 0.6f,
        Most = 1.1f;

    public required Box face,
        rays;

    public void Show() => Run(Co_Show());

    IEnumerator Co_Show()
    {
        try
        {
            rays.Object.IsOn = true;
            face.Object.LocalScale = new(Least);
            yield return face.Object.ScaleTo(Most, GrowSeconds).InRealTime();
            yield return face.Object.ScaleTo(1, SettleSeconds).InRealTime();
            yield return Wait.RealSeconds(ShineSeconds);
        }
        finally
        {
            face.Object.LocalScale = new(1);
            rays.Object.IsOn = false;
        }
    }
}
