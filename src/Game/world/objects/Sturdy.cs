using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Lets a thing that can't be broken react to blows and clicks: it rocks, with a dull knock and a shield, or rings.
/// </summary>
public sealed class Sturdy : Component
{
    const float Degrees = 7,
        Seconds = 0.3f,
        Swings = 1.5f,
        SpatialBlend = 0.7f;

    public required Template answer;

    /// <summary>Heard in place of the dull knock.</summary>
    public SoundClip? ring;

    Routine? _rocking;

    public void Knock()
    {
        if (_rocking is { HasEnded: false })
            return;
        if (ring is null)
            Sfx.PlayAt(SfxId.World_Wall_Hit, Object.Position);
        else
            Sfx.PlayClipAt(ring, Object.Position, spatialBlend: SpatialBlend);
        Pool.Get(answer, Object.Position);
        _rocking = Run(Co_Rock(Object.NeedInChildren<Sprite>().Object));
    }

    IEnumerator Co_Rock(SceneObject picture)
    {
        try
        {
            for (double start = Clock.Time; !Clock.IsOver(start + Seconds); )
            {
                float part = (float)(Clock.Time - start) / Seconds;
                picture.LocalAngle = Degrees * (1 - part) * MathF.Sin(part * Swings * MathF.Tau);
                yield return null;
            }
        }
        finally
        {
            picture.LocalAngle = 0;
        }
    }
}
