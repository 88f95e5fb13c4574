using Audio.SFX;
using Engine;

/// <summary>Lets the player hear and see when the blessing gains, loses or uses up what it has built up.</summary>
public abstract class GatheringEffect<T>(Player player, BlessInstance instance, T buff)
    : BlessingEffect(player, instance)
    where T : GatheringBuff
{
    const float InItsPlace = 0.5f;
    const int HalfTones = 12,
        HighestRise = 12;

    protected T Buff => buff;

    protected void TellGain(int count)
    {
        Sound(buff.gained, MathF.Pow(2, (float)Math.Clamp(count - 1, 0, HighestRise) / HalfTones));
        FlashIcon();
    }

    protected void TellLoss() => Sound(buff.lost, 1);

    protected void TellRelease(Template released)
    {
        Pool.Get(released, Hero.Object.Position, Angles.Of(Facing));
        FlashIcon();
    }

    void Sound(SoundClip? clip, float pitch) =>
        Sfx.PlayClipAt(clip, Hero.Object.Position, spatialBlend: InItsPlace, pitch: pitch);
}
