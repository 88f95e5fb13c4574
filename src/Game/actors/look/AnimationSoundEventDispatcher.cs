using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Lets the clips of a figure play the sounds of its character.</summary>
public sealed class AnimationSoundEventDispatcher : Component
{
    /// <summary>Whose sounds are played; by default those of the character to which the figure belongs.</summary>
    public CharacterAudio? soundPlayer;
    public bool searchParentForPlayer = true;

    /// <summary>Louder on the side where it happens.</summary>
    public bool playSpatial;
    public Vector2 positionOffset;
    public bool offsetIsLocal = true;

    CharacterAudio? Voice =>
        soundPlayer ??= searchParentForPlayer ? Object.GetInParents<CharacterAudio>(alsoInactive: true) : null;

    /// <summary>Plays a sound that only this clip has.</summary>
    public void PlayClip(SoundClip? clip)
    {
        if (!playSpatial)
            Sfx.PlayClipAt(clip, Object.Position);
        else
            Sfx.PlayClipAt(
                clip,
                offsetIsLocal ? Vector2.Transform(positionOffset, Object.ToWorld) : Object.Position + positionOffset,
                spatialBlend: 1
            );
    }

    public void PlayAttack() => Voice?.PlayAttackSound();

    public void PlayHit() => Voice?.PlayHitSound();

    public void PlayDeath() => Voice?.PlayDeathSound();

    protected override void Created()
    {
        var animator = Object.Need<Animator>();
        animator.On("swing", PlaySwing);
        animator.On("draw", PlaySwing);
        animator.On("sound", said => PlayClip(Game.Of<SoundBook>().Find(said.Name ?? "")));
    }

    void PlaySwing()
    {
        if (Voice is not { bundle.isHeardAsItStrikes: true })
            PlayAttack();
    }
}
