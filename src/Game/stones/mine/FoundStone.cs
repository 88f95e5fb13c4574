/*
 * Show sets the picture, picks the colour and starts Co_Show. That coroutine plays three tweens
 * and a pause one after the other, about 2.15 seconds of real time, and then gives its own object
 * back to the pool. A caller must not use the object after that.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Shows the stone that was found: first a white light, then the colour of its rarity, and then it flies to the hero.
/// </summary>
public sealed class FoundStone : Component
{
    const float LightSeconds = 0.35f,
        ShownSeconds = 1.1f,
        FlightSeconds = 0.35f,
        Height = 0.9f,
        LightScale = 2.6f,
        StoneScale = 1.3f,
        LastStoneScale = 0.4f,
        ColoredAlpha = 0.55f;

    public required Sprite stone,
        light,
        rays;

    /// <summary>By rarity.</summary>
    public required Color[] colors;

    public void Show(Picture picture, ItemRarity rarity)
    {
        stone.picture = picture;
        // The rarity is the index into colors, so that array needs an entry for each rarity shown.
        Run(Co_Show(colors[(int)rarity]));
    }

    IEnumerator Co_Show(Color color)
    {
        SceneObject risen = stone.Object;
        // An object from the pool still has the small, raised stone and the tinted light of its
        // last show.
        risen.LocalScale = new(0);
        risen.LocalPosition = default;
        light.tint = Color.White;
        rays.tint = color.WithAlpha(0);
        Vector2 place = Object.Position;
        yield return Game
            .Tweens.Run(Object, LightSeconds, part => light.Object.LocalScale = new(part * LightScale))
            .With(Ease.OutCubic)
            .InRealTime();
        // The hero is still seen through the coloured light.
        light.tint = color.WithAlpha(ColoredAlpha);
        yield return Game
            .Tweens.Run(Object, LightSeconds, part =>
            {
                risen.LocalScale = new(Ease.OutBack.At(part) * StoneScale);
                risen.LocalPosition = new(0, Height * part);
                rays.tint = color.WithAlpha(part);
            })
            .InRealTime();
        yield return Wait.RealSeconds(ShownSeconds);
        yield return Game
            .Tweens.Run(Object, FlightSeconds, part =>
            {
                // The hero's position is read at each step, so the flight ends at him even if he
                // moves; without a hero, everything shrinks on the spot.
                if (GameManager.Instance.ActivePlayer is { } hero)
                    Object.Position = Vector2.Lerp(place, hero.Object.Position, part);
                risen.LocalScale = new(float.Lerp(StoneScale, LastStoneScale, part));
                light.Object.LocalScale = new(LightScale * (1 - part));
                rays.tint = color.WithAlpha(1 - part);
            })
            .With(Ease.InQuad)
            .InRealTime();
        Pool.Return(Object);
    }
}
