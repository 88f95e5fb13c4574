using System.Numerics;
using Engine;

/// <summary>The shadow of a shark, which follows an enemy. Where it stops, its eye opens.</summary>
public sealed class ShadowAquariumMark : FollowingMark
{
    public required SceneObject shadow,
        eye;

    protected override void Enabled() => (shadow.IsOn, eye.IsOn) = (true, false);

    public void PinInPlace(Vector2 place)
    {
        StopFollow();
        Object.Position = place;
        (shadow.IsOn, eye.IsOn) = (false, true);
    }
}
