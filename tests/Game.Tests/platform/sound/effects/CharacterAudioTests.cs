/*
 * Checks how characters and things choose their sounds: from bundles, from free words, through a
 * drop helper and after a delay. Voice puts a CharacterAudio on an object of its own, and Slot
 * makes clips that carry the slot's name. A test can thus compare the driver's NewestSound with a
 * name and see which slot was chosen.
 */
using Audio.SFX;
using Engine;
using Xunit;

public sealed class CharacterAudioTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Every_voice_can_attack_suffer_die_and_move()
    {
        // This runs over the bundles of the real content, so a new character without one of the
        // five sounds fails here. The chain stops at the first missing sound; the message names
        // the bundle, not the sound.
        foreach (CharacterSfxBundle bundle in _driver.Content.All<CharacterSfxBundle>())
        {
            // Things only suffer.
            if (bundle is { attack: null, move: null, skill: null })
                continue;
            CharacterAudio voice = Voice(new() { bundle = bundle });
            Assert.True(
                voice.PlayAttackSound()
                    && voice.PlayHitSound()
                    && voice.PlayDeathSound()
                    && voice.PlayMoveSound()
                    && voice.PlaySkillSound(),
                $"{bundle} lacks a sound."
            );
        }
    }

    /// <summary>
    /// Spaces around a word and its case do not matter, and an empty word means death. A special
    /// bundle is asked first: for the void knight "skill" gives voidBurstCast, but "charge", which
    /// that bundle lacks, falls back to the general skillCharge. Boss words match keys written
    /// differently, so "skill+1" fits both "skill plus 1" and "Skill_Plus_1"; the first has no clip
    /// and is passed over.
    /// </summary>
    [Theory]
    [InlineData("general", " ATK ", "attack")]
    [InlineData("general", "", "death")]
    [InlineData("general", "babyslime land", "projectileLand")]
    [InlineData("general", "dance", null)]
    [InlineData("void knight", "skill", "voidBurstCast")]
    [InlineData("void knight", "charge", "skillCharge")]
    [InlineData("gorgon", "mapwarn", "poisonFloorWarn")]
    [InlineData("gorgon", "drop", "drop")]
    [InlineData("boss", "Attack (The Hand) Normal-Start", "stamp")]
    [InlineData("boss", "attack_the_hand_dash.rocket.ready", "rocket")]
    [InlineData("boss", "skill+1", "second skill")]
    public void A_word_finds_its_sound(string who, string word, string? expected)
    {
        CharacterAudio voice = Voice(
            new()
            {
                bundle = new()
                {
                    attack = Slot("attack"),
                    death = Slot("death"),
                    drop = Slot("drop"),
                    skill = Slot("skill"),
                    skillCharge = Slot("skillCharge"),
                    projectileLand = Slot("projectileLand"),
                },
                voidKnightBundle = who == "void knight" ? new() { voidBurstCast = Slot("voidBurstCast") } : null,
                gorgonBundle = who == "gorgon" ? new() { poisonFloorWarn = Slot("poisonFloorWarn") } : null,
                bossPatternBundle =
                    who == "boss"
                        ? new()
                        {
                            slots =
                            [
                                new() { key = "skill plus 1" },
                                new() { key = "Skill_Plus_1", clip = Clip("second skill") },
                                new() { key = "TheHand.stamp.ready", clip = Clip("stamp") },
                                new() { key = "TheHand.rocket.ready", clip = Clip("rocket") },
                            ],
                        }
                        : null,
            }
        );
        // The answer and the sound must agree: for an unknown word PlaySound returns false and
        // nothing at all has been heard.
        Assert.Equal(expected is not null, voice.PlaySound(word));
        Assert.Equal(expected, _driver.NewestSound);
    }

    [Theory]
    [InlineData(false, "voice")]
    [InlineData(true, "helper")]
    public void A_thing_drops_with_the_sound_of_its_helper_or_else_with_its_own(bool hasHelper, string expected)
    {
        CharacterAudio voice = Voice(new() { bundle = new() { drop = Slot("voice") } });
        // The helper's soundPlayer is a voice on another object, so the clip name tells which of
        // the two was used.
        if (hasHelper)
            voice.Object.Add(
                new ItemDropSoundHelper { soundPlayer = Voice(new() { bundle = new() { drop = Slot("helper") } }) }
            );
        ItemDropSoundHelper.PlayDropSoundFor(voice.Object);
        Assert.Equal(expected, _driver.NewestSound);
    }

    /// <summary>
    /// Switched off after 0.2 of 0.3 seconds, the object stays silent although the delay would have
    /// run out by 0.4. Switched on again, it has 0.35 seconds, enough for a whole new delay.
    /// </summary>
    [Fact]
    public void A_sound_of_an_object_that_is_gone_again_is_not_heard()
    {
        SoundManager sound = _driver.Find<SoundManager>();
        DelayedSfxOnEnable late = new SceneObject("late").Add(
            new DelayedSfxOnEnable { sfxId = SfxId.World_BossKillFx, delay = 0.3f }
        );
        _driver.Run(0.2f);
        late.Object.IsOn = false;
        _driver.Run(0.2f);
        Assert.Equal(0, sound.PlayingSfx);
        late.Object.IsOn = true;
        _driver.Run(0.35f);
        Assert.Equal(1, sound.PlayingSfx);
    }

    static CharacterAudio Voice(CharacterAudio voice) => new SceneObject("voice").Add(voice);

    static CharacterSfxSlot Slot(string name) => new() { clip = Clip(name) };

    static SoundClip Clip(string name) => SoundClip.FromSamples(name, new float[4800]);
}
