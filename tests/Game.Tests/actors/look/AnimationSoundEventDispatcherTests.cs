/*
 * Gives an enemy an attack sound of its own and checks that the attack animation alone, without a
 * real blow, plays it, and that just one sound is playing then.
 */
using Audio.SFX;
using Engine;
using Xunit;

public sealed class AnimationSoundEventDispatcherTests
{
    [Fact]
    public void A_clip_that_swings_plays_the_attack_of_its_character()
    {
        using GameDriver driver = GameDriver.Start();
        Enemy enemy = driver.Content.Get<Template>("panic").Copy().Get<Enemy>();
        enemy.Object.Get<CharacterAudio>().bundle = new()
        {
            attack = new() { clip = SoundClip.FromSamples("its attack", new float[4800]) },
        };
        enemy.Animator.SetBool(CharacterAnimID.Attack, true);
        driver.StepUntil(() => driver.NewestSound == "its attack", 0.5f);
        Assert.Equal(1, driver.Find<SoundManager>().PlayingSfx);
    }
}
