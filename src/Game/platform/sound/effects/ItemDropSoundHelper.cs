using System.Collections;
using Engine;

namespace Audio.SFX;

/// <summary>Plays the sound of an item when it has landed. No item of the game uses this yet.</summary>
public sealed class ItemDropSoundHelper : Component
{
    public CharacterAudio? soundPlayer;
    public float delayAfterDrop = 0.5f;

    /// <summary>Plays the sound of a thing that drops, whether or not it has such a component.</summary>
    public static void PlayDropSoundFor(SceneObject? target)
    {
        if (target?.Get<ItemDropSoundHelper>() is { } helper)
            helper.PlayDropSoundImmediate();
        else
            target?.Get<CharacterAudio>()?.PlayDropSound();
    }

    public void OnItemDropped() => Run(Co_PlayLater());

    public void PlayDropSoundImmediate() => soundPlayer?.PlayDropSound();

    protected override void Created() => soundPlayer ??= Object.Get<CharacterAudio>();

    IEnumerator Co_PlayLater()
    {
        yield return Wait.Seconds(delayAfterDrop);
        PlayDropSoundImmediate();
    }
}
