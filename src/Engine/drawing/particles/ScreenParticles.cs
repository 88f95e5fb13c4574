/*
 * Plays a particle effect on a screen: particles move around zero and Draw shifts them to the
 * middle of the box, so those in flight follow it.
 */
using System.Numerics;

namespace Engine;

/// <summary>An effect on a screen, around the middle of its box.</summary>
public sealed class ScreenParticles : Shown
{
    public required ParticleEffect effect;

    protected override void Enabled() => Cloud.Restart();

    protected override void Update() => Cloud.Step(Object.Delta, Vector2.Zero);

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha) =>
        Cloud.Draw(into, Matrix3x2.CreateTranslation(area.Middle) * place, 1, tint.WithAlpha(tint.A * alpha));

    /// <summary>
    /// Keeps the effect of its first use.
    /// </summary>
    ParticleCloud Cloud => field ??= new(effect, Game.Of<IChance>());
}
