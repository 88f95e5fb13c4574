using System.Numerics;
using Engine;

/// <summary>A character who falls raises dust where the body comes down, and in the end bursts into pieces.</summary>
public sealed class FallSigns : Component
{
    /// <summary>How far behind the feet the body comes to lie, in cells.</summary>
    const float LyingBehind = 0.4f;

    public required Template dust;

    /// <summary>The pieces. Heroes have none: they stay where they fell.</summary>
    public Template? burst;

    /// <summary>Where the body lies, once it does.</summary>
    public Vector2 Place => Object.Position + new Vector2(LyingBehind * MathF.Sign(Object.LocalScale.X), 0);

    protected override void Created()
    {
        var animator = Object.Need<Animator>();
        animator.On("land", () => Pool.Get(dust, Object.Position));
        animator.On("fall", () => Pool.Get(dust, Place));
        animator.On("gone", Burst);
    }

    void Burst()
    {
        if (burst is not null && Object.Need<Figure>().picture is { } own)
            Pool.Get(burst, Place).GetInChildren<Particles>()!.ShowShards(own); // A burst begins with its pieces.
    }
}
