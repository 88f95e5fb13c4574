/*
 * Exercises how effects start, overlap and end, by calling the static Sfx entry points, moving
 * simulated time on with the driver and reading PlayingSfx. xUnit builds a new instance for each
 * case, so each begins with its own running game and disposes it afterwards. Tests of one sound's
 * limits swap in a small soundDatabase first, because Sfx looks the entry up by id when it plays.
 * Expected counts follow from clip length, pitch and the seconds run, so changing one of these
 * numbers means working out the others again.
 */
using System.Numerics;
using Audio.SFX;
using Engine;
using Xunit;

public sealed class SoundManagerTests : IDisposable
{
    static readonly Vector2 Here = new(2, 2);

    readonly GameDriver _driver = GameDriver.Start();
    readonly SoundManager _sound;

    public SoundManagerTests()
    {
        _sound = _driver.Find<SoundManager>();
        // Half a second lets the start of the game settle; the zero below makes sure that later
        // counts come from the test's own sounds.
        _driver.Run(0.5f);
        Assert.Equal(0, _sound.PlayingSfx);
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The newcomer gets the same database and catalogue, so it is complete in itself and goes only
    /// because an Instance is already there. The step gives it time to do so.
    /// </summary>
    [Fact]
    public void A_second_one_removes_itself()
    {
        SceneObject second = new("Second");
        second.Add(new SoundManager { soundDatabase = _sound.soundDatabase, bgmCatalog = _sound.bgmCatalog });
        _driver.Step();
        Assert.Equal((false, _sound), (second.IsAlive, SoundManager.Instance));
        Assert.Empty(_driver.Log.Errors);
    }

    /// <summary>
    /// Starts are tried at 0 twice, then at 0.11, 0.21 and 0.27 seconds. The second at 0 falls
    /// within the gap, the one at 0.21 meets two sounds still playing and is refused for its
    /// number. At 0.27 the last accepted start is 0.16 seconds old and passes the gap of 0.1;
    /// counted from the refused one it would be only 0.06.
    /// </summary>
    [Fact]
    public void A_sound_refused_for_its_number_leaves_no_start_behind()
    {
        Play(
            new()
            {
                id = SfxId.UI_Click,
                maxPolyphony = 2,
                minRetriggerInterval = 0.1f,
                clip = Clip(0.25f),
            },
            2
        );
        Assert.Equal(1, _sound.PlayingSfx);
        _driver.Run(0.11f);
        Sfx.Play(SfxId.UI_Click);
        Assert.Equal(2, _sound.PlayingSfx);
        _driver.Run(0.1f);
        Sfx.Play(SfxId.UI_Click);
        Assert.Equal(2, _sound.PlayingSfx);
        // The first has just ended. Had the refused one left a start, this one would come too early.
        _driver.Run(0.06f);
        Assert.Equal(1, _sound.PlayingSfx);
        Sfx.Play(SfxId.UI_Click);
        Assert.Equal(2, _sound.PlayingSfx);
    }

    /// <summary>
    /// The number of draws shows how far each attempt got. Of the first two, one plays and the
    /// other fails at the gap without a draw, which makes one. The third, after 0.11 seconds,
    /// passes the gap, draws its pitch and only then fails at maxPolyphony, so there are two draws
    /// but still one sound.
    /// </summary>
    [Fact]
    public void The_pitch_is_drawn_after_the_gap_and_before_the_number()
    {
        var chance = new CountingChance();
        _driver.Game.Add<IChance>(chance);
        Play(
            new()
            {
                id = SfxId.UI_Click,
                pitchVariance = 0.5f,
                minRetriggerInterval = 0.1f,
                maxPolyphony = 1,
                clip = Clip(1),
            },
            2
        );
        Assert.Equal(1, chance.Draws);
        _driver.Run(0.11f);
        Sfx.Play(SfxId.UI_Click);
        Assert.Equal((2, 1), (chance.Draws, _sound.PlayingSfx));
    }

    /// <summary>
    /// With the game clock paused, a gap in game time would never pass. After 0.05 seconds the
    /// sound is still refused, after 0.1 it starts, so a wait of exactly the gap is enough.
    /// </summary>
    [Fact]
    public void The_gap_between_two_starts_is_real_time()
    {
        _driver.Game.Clock.Pause(this);
        Play(
            new()
            {
                id = SfxId.UI_Click,
                minRetriggerInterval = 0.1f,
                clip = Clip(1),
            },
            2
        );
        _driver.Run(0.05f);
        Sfx.Play(SfxId.UI_Click);
        Assert.Equal(1, _sound.PlayingSfx);
        _driver.Run(0.05f);
        Sfx.Play(SfxId.UI_Click);
        Assert.Equal(2, _sound.PlayingSfx);
    }

    [Fact]
    public void Coins_in_a_row_rise_to_the_octave()
    {
        _sound.soundDatabase = new SoundDatabase(
            new SoundDatabase.Entry
            {
                id = SfxId.Item_Coin_Pickup,
                risesInRow = true,
                clip = Clip(1),
            }
        );
        // Five coins, 0.1 seconds apart, bring the sixth up to twice the pitch. Their clips last
        // up to a second, so they must be stopped before the sixth can be counted alone; stopping
        // them does not end the row.
        for (int coin = 0; coin < 5; coin++)
        {
            Sfx.PlayAt(SfxId.Item_Coin_Pickup, Here);
            _driver.Run(0.1f);
        }
        _sound.StopAllWorldPooledSfxEmitters();
        // Twice as high is half as long.
        Sfx.PlayAt(SfxId.Item_Coin_Pickup, Here);
        // At double pitch the one-second clip lasts 0.5 seconds: it still sounds at 0.45 and is
        // gone at 0.65. By then the pause since the last coin has ended the row, and the next one
        // still sounds after 0.9 seconds, so its pitch is back near normal.
        _driver.Run(0.45f);
        Assert.Equal(1, _sound.PlayingSfx);
        _driver.Run(0.2f);
        Assert.Equal(0, _sound.PlayingSfx);
        // The next row begins below.
        Sfx.PlayAt(SfxId.Item_Coin_Pickup, Here);
        _driver.Run(0.9f);
        Assert.Equal(1, _sound.PlayingSfx);
    }

    /// <summary>
    /// With maxPolyphony 1, one of two starts in a round is accepted. A count that was not given
    /// back would make the second round accept none, which is why there are three rounds.
    /// Blessing_Nova is played without a place, so leaving the room does not stop it and othersLeft
    /// is 1 there.
    /// </summary>
    [Theory]
    [InlineData("over", 0)]
    [InlineData("room left", 1)]
    [InlineData("suppressed", 0)]
    public void A_count_is_given_back_however_the_sound_ends(string end, int othersLeft)
    {
        SoundDatabase.Entry entry = new()
        {
            id = SfxId.World_Pot_Break,
            maxPolyphony = 1,
            clip = Clip(0.5f),
        };
        _sound.soundDatabase = new SoundDatabase(entry, entry with { id = SfxId.Blessing_Nova });
        Sfx.Play(SfxId.Blessing_Nova);
        for (int round = 0; round < 3; round++)
        {
            // In the first round the other sound is already playing, so the test looks at the
            // growth and not at the total.
            int before = _sound.PlayingSfx;
            Sfx.PlayAt(SfxId.World_Pot_Break, Here);
            Sfx.PlayAt(SfxId.World_Pot_Break, Here);
            Assert.Equal(before + 1, _sound.PlayingSfx);
            if (end == "over")
                _driver.Run(0.6f);
            if (end == "room left")
                _sound.StopAllWorldPooledSfxEmitters();
            if (end == "suppressed")
            {
                // Suppressing ends what sounds, and the two attempts made meanwhile must neither
                // be heard later nor use up the count.
                _sound.SetSfxSuppressed(true);
                Sfx.PlayAt(SfxId.World_Pot_Break, Here);
                Sfx.PlayUI(SfxId.World_Pot_Break);
                _sound.SetSfxSuppressed(false);
            }
            Assert.Equal(othersLeft, _sound.PlayingSfx);
        }
    }

    /// <summary>
    /// No time is run after the clip of one second starts, so only the room event can have ended
    /// it.
    /// </summary>
    [Fact]
    public void Leaving_a_room_ends_what_sounds_in_it()
    {
        EventManager events = EventManager.Instance;
        _driver.Step();
        Sfx.PlayClipAt(Clip(1), Here);
        events.OnRoomExit?.Invoke(new Room(default, RoomType.Combat, 9, 0, 1));
        Assert.Equal(0, _sound.PlayingSfx);
    }

    /// <summary>
    /// The delay of 0.3 seconds does not move during 0.5 seconds of pause and runs out within 0.35
    /// after it. In the second half it runs out while effects are suppressed, and the sound is
    /// dropped, not held back until they return. The first sound would have lasted longer too, so
    /// the final zero also shows that suppression stopped it.
    /// </summary>
    [Fact]
    public void A_delay_is_game_time_and_ends_unheard_while_effects_are_suppressed()
    {
        Sfx.PlayClipAt(Clip(1), Here, delay: 0.3f);
        _driver.Game.Clock.Pause(this);
        _driver.Run(0.5f);
        Assert.Equal(0, _sound.PlayingSfx);
        _driver.Game.Clock.Release(this);
        _driver.Run(0.35f);
        Assert.Equal(1, _sound.PlayingSfx);

        Sfx.PlayClipAt(Clip(1), Here, delay: 0.3f);
        _sound.SetSfxSuppressed(true);
        _driver.Run(0.5f);
        _sound.SetSfxSuppressed(false);
        Assert.Equal(0, _sound.PlayingSfx);
    }

    /// <summary>
    /// Advertisements are counted: after two beginnings and one end, a clip of 0.2 seconds has not
    /// moved in a whole second. The surplus end afterwards must do no harm.
    /// </summary>
    [Fact]
    public void All_sound_waits_until_the_last_advertisement_has_ended()
    {
        Sfx.PlayClipAt(Clip(0.2f), Here);
        _sound.NotifyFullscreenAdPresented();
        _sound.NotifyFullscreenAdPresented();
        _sound.NotifyFullscreenAdEnded();
        _driver.Run(1);
        // The sound stands still, and still counts.
        Assert.Equal(1, _sound.PlayingSfx);
        _sound.NotifyFullscreenAdEnded();
        _sound.NotifyFullscreenAdEnded();
        _driver.Run(0.3f);
        Assert.Equal(0, _sound.PlayingSfx);
    }

    /// <summary>
    /// Being minimised and showing an advertisement are separate reasons to pause, and the mixer
    /// goes on only when both are gone. Each is lifted first once.
    /// </summary>
    [Fact]
    public void Sound_waits_while_the_game_is_minimised_whatever_an_advertisement_does()
    {
        SoundMixer mixer = Game.Of<SoundMixer>();
        Game.Current.Application.SetPaused(true);
        _sound.NotifyFullscreenAdPresented();
        _sound.NotifyFullscreenAdEnded();
        Assert.True(mixer.IsPaused);
        _sound.NotifyFullscreenAdPresented();
        Game.Current.Application.SetPaused(false);
        Assert.True(mixer.IsPaused);
        _sound.NotifyFullscreenAdEnded();
        Assert.False(mixer.IsPaused);
    }

    /// <summary>
    /// A volume above 1 is held at 1. Muting sets the group to 0 and refuses clips in the world,
    /// while PlayUI still starts a sound; unmuting brings 0.4 back. The second store reads the same
    /// files afresh, which proves that Flush wrote the value.
    /// </summary>
    [Fact]
    public void Volumes_are_kept_and_muting_does_not_forget_them()
    {
        SoundMixer mixer = Game.Of<SoundMixer>();
        _sound.SetSFXVolume(1.5f);
        Assert.Equal(1, _sound.GetSFXVolume());
        _sound.SetSFXVolume(0.4f);
        _sound.SetSFXMute(true);
        Assert.Equal(0, mixer.GetVolume(SoundGroup.Effects));
        Sfx.PlayClipAt(Clip(1), Here);
        Assert.Equal(0, _sound.PlayingSfx);
        Sfx.PlayUI(SfxId.World_Pot_Break);
        Assert.Equal(1, _sound.PlayingSfx);
        _sound.SetSFXMute(false);
        Assert.Equal(0.4f, mixer.GetVolume(SoundGroup.UnfilteredEffects));
        Game.Of<KeyValueStore>().Flush();
        Assert.Equal(0.4f, new KeyValueStore(Game.Of<IFiles>()).GetFloat(SoundManager.SFXVolumeParam));
    }

    [Fact]
    public void Half_an_hour_of_noise_leaves_no_source_busy()
    {
        SfxId[] all = Enum.GetValues<SfxId>();
        IChance chance = new SeededChance(7);
        // Without a scene, or it would take a minute.
        using var game = new Game(log: new TestLog());
        // No driver runs this game, so the loop has to step both the game and its mixer, or no
        // sound would ever end. The seeded chance makes each run the same.
        var mixer = new SoundMixer(isSilent: true);
        game.Add(mixer);
        game.Add(new KeyValueStore(new ForgetfulFiles()));
        game.Add<IChance>(chance);
        SoundManager sound = new SceneObject("SoundManager").Add(
            new SoundManager { soundDatabase = _sound.soundDatabase, bgmCatalog = _sound.bgmCatalog }
        );
        int most = 0;
        for (int step = 0; step < 30 * 60 * Clock.StepsPerSecond; step++)
        {
            if (step % 6 == 0)
                Sfx.PlayAt(chance.Pick(all), Here);
            if (step % 7200 == 0)
                sound.StopAllWorldPooledSfxEmitters();
            game.Step();
            mixer.Step(Clock.StepSeconds);
            most = Math.Max(most, sound.PlayingSfx);
        }
        // The lower bound proves that sounds really overlapped, the upper one that they did not
        // pile up. Five quiet seconds must then bring the count to zero.
        Assert.InRange(most, 5, 40);
        for (int step = 0; step < 5 * Clock.StepsPerSecond; step++)
        {
            game.Step();
            mixer.Step(Clock.StepSeconds);
        }
        Assert.Equal(0, sound.PlayingSfx);
    }

    /// <summary>
    /// Silence that lasts the given seconds at normal pitch: 0.25 makes a quarter of Rate samples.
    /// </summary>
    static SoundClip Clip(float seconds) => SoundClip.FromSamples("test", new float[(int)(seconds * SoundMixer.Rate)]);

    /// <summary>
    /// No time passes between the calls, so with a minRetriggerInterval only the first of them can
    /// start.
    /// </summary>
    void Play(SoundDatabase.Entry entry, int times)
    {
        _sound.soundDatabase = new SoundDatabase(entry);
        for (; times > 0; times--)
            Sfx.Play(entry.id);
    }

    /// <summary>
    /// All three ways to draw share one counter and return its value before the draw, whatever
    /// range is asked for; only the number of draws matters here.
    /// </summary>
    sealed class CountingChance : IChance
    {
        public int Draws { get; private set; }

        public float Part() => Draws++;

        public double NextDouble() => Draws++;

        public int Next(int least, int below) => Draws++;
    }
}
