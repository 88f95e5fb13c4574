/*
 * Steps a game, lets the mixer fill a buffer for that step and measures the samples. AddLoudSounds
 * supplies plain tones whose loudness is known, so a jump or a wrong volume shows in the numbers;
 * the last test uses the game's real sounds. The mixer must be added to the game before the sounds
 * start, and PictureShown must be called for music to begin.
 */
using System.Numerics;
using Audio.BGM;
using Audio.SFX;
using Engine;
using Xunit;

/// <summary>Listens to what comes out of the mixer while a game runs.</summary>
public sealed class HeardSoundTests
{
    /// <summary>
    /// The frames that the mixer has to supply for one game step. The buffers are twice as long,
    /// because each frame holds a sample for either ear.
    /// </summary>
    const int StepFrames = SoundMixer.Rate / Clock.StepsPerSecond;

    [Fact]
    public void Whatever_starts_stops_or_is_cut_makes_no_click()
    {
        var mixer = new SoundMixer();
        using var game = new Game(log: new TestLog());
        game.Add(mixer);
        game.Add(new KeyValueStore(new ForgetfulFiles()));
        // Both tones fit whole waves into their second, 100 and 120 of them, so the repetition
        // itself makes no jump.
        SoundManager sound = AddLoudSounds(Tone("music", 100, 1), Tone("other", 120, 1));
        BgmContext prison = new(RoomType.CombatNoSecret, StageType.Prison);
        // The keys are game steps. The gaps between them let some fades run out and cut others
        // short, such as the room change at 170, only 20 steps after the one before.
        var story = new Dictionary<int, Action>
        {
            [1] = () => Bgm.Raise(BgmEvent.EnterCamp),
            [130] = () => Bgm.Raise(BgmEvent.EnterTutorial),
            [150] = () => Bgm.Raise(BgmEvent.EnterRoom, prison),
            [170] = () => Bgm.Raise(BgmEvent.EnterRoom, prison with { RoomType = RoomType.Shop }),
            [200] = () => Sfx.PlayAt(SfxId.Blessing_Nova, new(3, 0)),
            [211] = sound.StopAllWorldPooledSfxEmitters,
            [220] = () => Sfx.PlayUI(SfxId.UI_Click),
            [233] = () => sound.SetSfxSuppressed(true),
            [240] = () => sound.SetSfxSuppressed(false),
            [250] = () => Sfx.Play(SfxId.Blessing_Nova),
            [255] = () => Bgm.Raise(BgmEvent.LowHp),
            [300] = () => Bgm.Raise(BgmEvent.PlayerDied),
            [340] = sound.NotifyFullscreenAdPresented,
            [360] = sound.NotifyFullscreenAdEnded,
            [400] = () => Bgm.Raise(BgmEvent.Resurrected),
            [420] = () => Bgm.SetVolumeImmediate(0.3f),
            [430] = () => Bgm.SeekTime(0.333f),
            [440] = () => Bgm.Raise(BgmEvent.EnterRoom, prison with { FadeOverride = 0 }),
            [480] = () => sound.BgmDirector.StopBgm(0),
        };
        // Starts at silence, so the very first sample is checked for a jump as well.
        float before = 0,
            largest = 0,
            loudest = 0;
        var samples = new float[StepFrames * 2];
        for (int step = 0; step < 600; step++)
        {
            story.GetValueOrDefault(step)?.Invoke();
            game.Step();
            game.PictureShown(); // No music begins before the first picture.
            mixer.Fill(samples);
            // Compares only the samples of one ear.
            for (int i = 0; i < samples.Length; i += 2)
            {
                largest = Math.Max(largest, Math.Abs(samples[i] - before));
                loudest = Math.Max(loudest, Math.Abs(samples[i]));
                before = samples[i];
            }
        }
        // If nothing were heard, the check for clicks would pass without meaning anything.
        Assert.True(loudest > 0.1f, $"Only {loudest} is heard.");
        // A tone that starts or stops without a ramp jumps by up to 0.1, far above this limit,
        // while the tones themselves change more gently.
        Assert.True(largest < 0.015f, $"Two neighbours differ by {largest}.");
        // The music was stopped at step 480, so by step 600 the mixer must have come down to exact
        // silence.
        Assert.Equal(0, before);
    }

    [Fact]
    public void Music_that_changes_while_it_is_hushed_is_not_hushed_twice()
    {
        var mixer = new SoundMixer();
        using var game = new Game(log: new TestLog());
        game.Add(mixer);
        game.Add(new KeyValueStore(new ForgetfulFiles()));
        // The second track is silent, so after the change only the fading first one is measured.
        SoundManager sound = AddLoudSounds(
            Tone("music", 100, 1),
            SoundClip.FromSamples("silence", new float[SoundMixer.Rate])
        );
        Bgm.Raise(BgmEvent.EnterCamp);
        Hear(steps: 200);
        sound.BgmDirector.Hush(this);
        float before = Hear(steps: 18);
        Bgm.Raise(BgmEvent.EnterTutorial);
        // The tone has its peak at 0.1, and hushing brings it down to about half.
        Assert.InRange(before, 0.04f, 0.06f);
        // Four steps into the change the old track has hardly faded. Hushed twice it would fall to
        // about half of before, below the limit of 0.6; with the hush lost it would rise above
        // before.
        Assert.InRange(Hear(steps: 4), before * 0.6f, before);

        // How loud the last two steps were, which hold a whole wave.
        float Hear(int steps)
        {
            // The two buffers change places at each step, so at the end they hold the last two
            // steps, and nothing older.
            float[] samples = new float[StepFrames * 2],
                earlier = new float[StepFrames * 2];
            for (; steps > 0; steps--)
            {
                (samples, earlier) = (earlier, samples);
                game.Step();
                game.PictureShown();
                mixer.Fill(samples);
            }
            return samples.Concat(earlier).Max();
        }
    }

    [Fact]
    public void The_thickest_fight_is_not_cut_off_above()
    {
        var mixer = new SoundMixer();
        using var driver = GameDriver.Start(sound: mixer);
        // The fixed seed gives the same effects at the same places in each run, so a failure can
        // be repeated.
        IChance chance = new SeededChance(3);
        SfxId[] all = Enum.GetValues<SfxId>();
        float loudest = 0;
        var samples = new float[StepFrames * 2];
        // Ten seconds of play with a new effect at every third step, chosen from all values of
        // SfxId.
        for (int step = 0; step < 10 * Clock.StepsPerSecond; step++)
        {
            if (step % 3 == 0)
                Sfx.PlayAt(chance.Pick(all), new Vector2(chance.Next(0, 9), chance.Next(0, 9)));
            driver.Step();
            mixer.Fill(samples);
            foreach (float sample in samples)
                loudest = Math.Max(loudest, Math.Abs(sample));
        }
        // The lower limit shows that the fight was really loud, the upper one that no sample
        // reached full scale.
        Assert.InRange(loudest, 0.5f, 0.999f);
    }

    /// <summary>
    /// Camp and prison share one track, shop and tutorial the other. The walk from camp through
    /// tutorial and prison to the shop therefore changes the track each time.
    /// </summary>
    static SoundManager AddLoudSounds(SoundClip music, SoundClip other)
    {
        // A third of a second at 150 Hz is 50 waves, so the effect ends about as loud as it
        // begins, and only a ramp can hide its end.
        SoundClip hum = Tone("hum", 150, 1 / 3f);
        return new SceneObject("SoundManager").Add(
            new SoundManager
            {
                bgmCatalog = new()
                {
                    campBGM = music,
                    shopBGM = other,
                    combatBGM_Prison = music,
                    tutorialBGM = other,
                },
                soundDatabase = new SoundDatabase(
                    new SoundDatabase.Entry { id = SfxId.UI_Click, clip = hum },
                    new SoundDatabase.Entry { id = SfxId.Blessing_Nova, clip = hum }
                ),
            }
        );
    }

    /// <summary>
    /// Smooth, but loud at its first and last sample: any start or end without a ramp is a step of 0.1.
    /// </summary>
    static SoundClip Tone(string name, int hertz, float seconds) =>
        SoundClip.FromSamples(
            name,
            [
                .. Enumerable
                    .Range(0, (int)(seconds * SoundMixer.Rate))
                    .Select(i => 0.1f * MathF.Cos(i * hertz * MathF.Tau / SoundMixer.Rate)),
            ]
        );
}
