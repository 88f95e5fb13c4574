/*
 * Checks which music plays, how tracks fade into each other and how health and death colour the
 * sound. Events go in through Bgm.Raise; the director turns them into a BgmState, from which
 * follow the track in _track and the filter in _fx. The constructor enters a combat room and waits
 * for the first fade, so each test begins with one track at full volume. Fades take time, so the
 * seconds run between an event and its check decide what is seen.
 */
using Audio.BGM;
using Audio.SFX;
using Engine;
using Xunit;

public sealed class BgmDirectorTests : IDisposable
{
    /// <summary>
    /// The place that the constructor enters; tests vary its RoomType and keep the stage.
    /// </summary>
    static readonly BgmContext Combat = new(RoomType.CombatNoSecret, StageType.Prison);

    readonly GameDriver _driver = GameDriver.Start();
    readonly SoundManager _sound;
    readonly BgmDirector _director;
    readonly BgmTrackPlayer _track;
    readonly BgmFxFilter _fx;

    public BgmDirectorTests()
    {
        _sound = _driver.Find<SoundManager>();
        _director = _sound.BgmDirector;
        (_track, _fx) = (_director.Track, _director.Fx);
        // The wait is longer than the fade of one second, so no test begins inside a crossfade.
        Bgm.Raise(BgmEvent.EnterRoom, Combat);
        _driver.Run(1.2f);
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Each stage in the range needs its own combat track and a valid entry for each state that
    /// plays music of its own. StoneDaily lies outside the range and has no boss track; other tests
    /// use it as the place without one.
    /// </summary>
    [Fact]
    public void Every_place_has_its_track()
    {
        BgmCatalogAsset catalog = _sound.BgmCatalog;
        StageType[] stages =
        [
            .. Enum.GetValues<StageType>().Where(stage => stage is >= StageType.Prison and < StageType.GoldenGhoul),
        ];
        Assert.Distinct(stages.Select(stage => catalog.GetEntry(BgmState.StageCombat, new(default, stage)).clip));
        foreach (StageType stage in stages)
        foreach (
            BgmState state in Enum.GetValues<BgmState>().Except([BgmState.None, BgmState.DeathReverb, BgmState.Stopped])
        )
            Assert.True(catalog.GetEntry(state, new(default, stage)).IsValid, $"{state} in {stage} is silent.");
        Assert.False(catalog.GetEntry(BgmState.StageBoss, new(default, StageType.StoneDaily)).IsValid);
    }

    /// <summary>
    /// Another combat room has the same clip, so no second track starts. The shop crossfades, with
    /// two tracks until the second is over. Where the catalogue has no track the state still
    /// changes, but the old music goes on.
    /// </summary>
    [Fact]
    public void Music_changes_with_the_place_and_goes_on_where_it_stays_the_same()
    {
        Assert.Equal("music/stone", Playing);
        Bgm.Raise(BgmEvent.EnterRoom, Combat with { RoomType = RoomType.CombatWithSecret });
        Assert.Equal(1, _track.PlayingTracks);
        Bgm.Raise(BgmEvent.EnterRoom, Combat with { RoomType = RoomType.Shop });
        Assert.Equal(("music/quiet", 2), (Playing, _track.PlayingTracks));
        _driver.Run(1.1f);
        Assert.Equal(1, _track.PlayingTracks);
        Bgm.Raise(BgmEvent.EnterRoom, new(RoomType.Boss, StageType.StoneDaily));
        Assert.Equal(("music/quiet", BgmState.StageBoss), (Playing, Bgm.CurrentState));
    }

    /// <summary>
    /// Fades begin at 0 and 0.3 seconds and last one each. At 0.6 all three tracks sound; at 1.1
    /// the first is gone; at 1.5 the camp's, which ended at 1.3, is gone too.
    /// </summary>
    [Fact]
    public void A_crossfade_within_a_crossfade_cuts_nothing_off()
    {
        Bgm.Raise(BgmEvent.EnterCamp);
        _driver.Run(0.3f);
        Bgm.Raise(BgmEvent.EnterTutorial);
        _driver.Run(0.3f);
        Assert.Equal(("music/opening", 3), (Playing, _track.PlayingTracks));
        _driver.Run(0.5f);
        Assert.Equal(2, _track.PlayingTracks);
        _driver.Run(0.4f);
        Assert.Equal(1, _track.PlayingTracks);
    }

    /// <summary>
    /// Both ways interrupt the fade after 0.3 seconds, when two tracks still sound. The old one
    /// must end in either case, leaving none after a stop and one after a change of volume.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_ends_a_crossfade_leaves_no_old_track_behind(bool stops)
    {
        Bgm.Raise(BgmEvent.EnterCamp);
        _driver.Run(0.3f);
        if (stops)
            Bgm.Raise(BgmEvent.StopBgm);
        else
            Bgm.SetVolumeImmediate(0.5f);
        _driver.Run(1);
        Assert.Equal(stops ? 0 : 1, _track.PlayingTracks);
    }

    /// <summary>
    /// FxPresetApplied is raised while LowHp is still being handled, so EnterCamp has to wait.
    /// StopBgm acts at once, even there, and clears the queue; otherwise the camp would follow and
    /// replace Stopped. The flag keeps the handler from raising events again.
    /// </summary>
    [Fact]
    public void A_critical_event_drops_what_waits_also_from_inside_another()
    {
        bool told = false;
        _director.FxPresetApplied += _ =>
        {
            if (told)
                return;
            told = true;
            Bgm.Raise(BgmEvent.EnterCamp);
            Bgm.Raise(BgmEvent.StopBgm);
            Assert.Equal(BgmState.Stopped, Bgm.CurrentState);
        };
        Bgm.Raise(BgmEvent.LowHp);
        Assert.True(told);
        Assert.Equal(BgmState.Stopped, Bgm.CurrentState);
    }

    /// <summary>
    /// Three events are raised while the first is being handled, and they run in the reverse order:
    /// death, camp, pause. Pause changes no state, so it records Camp a second time; had it run
    /// before the camp, Camp would appear only once.
    /// </summary>
    [Fact]
    public void Urgent_events_overtake_waiting_ones()
    {
        var states = new List<BgmState>();
        _director.FxPresetApplied += _ =>
        {
            states.Add(Bgm.CurrentState);
            if (states.Count > 1)
                return;
            Bgm.Raise(BgmEvent.Pause);
            Bgm.Raise(BgmEvent.EnterCamp);
            Bgm.Raise(BgmEvent.PlayerDied);
        };
        Bgm.Raise(BgmEvent.HpRecovered);
        Assert.Equal([BgmState.StageCombat, BgmState.DeathReverb, BgmState.Camp, BgmState.Camp], states);
    }

    /// <summary>
    /// Low health lowers the filter to 800 Hz for music and effects alike. Death goes to 600, adds
    /// the hall and softens the same track to 0.55. Rising again takes back only what death added,
    /// so 800 remains until HpRecovered opens the filter.
    /// </summary>
    [Fact]
    public void Low_health_makes_all_dull_and_death_puts_it_into_a_hall()
    {
        Bgm.Raise(BgmEvent.LowHp);
        _driver.Run(0.25f);
        Assert.InRange(_fx.LowPassHz, 10000, 13000);
        // What starts during a fade leaves the others alone.
        Sfx.PlayAt(SfxId.World_Pot_Break, default);
        Assert.InRange(_fx.LowPassHz, 10000, 13000);
        Assert.Equal(_fx.LowPassHz, _sound.EffectFilter.LowPassHz);
        _driver.Run(0.3f);
        Assert.Equal(800, _fx.LowPassHz);

        Bgm.Raise(BgmEvent.PlayerDied);
        _driver.Run(0.7f);
        Assert.Equal((600, 0.55f, "music/stone"), (_fx.LowPassHz, _track.CurrentVolumeMultiplier, Playing));
        Assert.True(_fx.Hall > 0.1f);
        Bgm.Raise(BgmEvent.Resurrected);
        _driver.Run(0.7f);
        Assert.Equal(
            (BgmState.StageCombat, 800, 0, 1, 1),
            (Bgm.CurrentState, _fx.LowPassHz, _fx.Hall, _track.CurrentVolumeMultiplier, _track.PlayingTracks)
        );
        Bgm.Raise(BgmEvent.HpRecovered);
        _driver.Run(0.7f);
        Assert.Equal((SoundFilter.OpenHz, SoundFilter.OpenHz), (_fx.LowPassHz, _sound.EffectFilter.LowPassHz));
    }

    [Fact]
    public void Music_is_clear_again_once_a_hero_has_risen_with_more_than_a_fifth()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        hero.HealthSystem.TakeDamage(Fighters.Hit(10000));
        _driver.Run(0.7f);
        Assert.Equal((BgmState.DeathReverb, 600), (Bgm.CurrentState, _fx.LowPassHz));
        // The cast comes first, so this divides whole numbers: of 100 health it gives 21, just
        // above a fifth. The music must then open fully and not stop at the 800 Hz of low health.
        hero.Resurrect((int)hero.MaxHp / 5 + 1, 0);
        _driver.Run(0.7f);
        Assert.Equal((BgmState.StageCombat, SoundFilter.OpenHz), (Bgm.CurrentState, _fx.LowPassHz));
    }

    /// <summary>
    /// The second death must remember the tutorial. If the place of the first death were kept, the
    /// hero would rise to StageCombat.
    /// </summary>
    [Fact]
    public void A_revived_hero_hears_the_music_of_the_place_where_he_fell()
    {
        Bgm.Raise(BgmEvent.PlayerDied);
        Bgm.Raise(BgmEvent.Resurrected);
        Bgm.Raise(BgmEvent.EnterTutorial);
        Bgm.Raise(BgmEvent.PlayerDied);
        Bgm.Raise(BgmEvent.Resurrected);
        _driver.Run(0.7f);
        Assert.Equal(
            (BgmState.Tutorial, "music/opening", SoundFilter.OpenHz),
            (Bgm.CurrentState, Playing, _fx.LowPassHz)
        );
    }

    /// <summary>
    /// None of these four places brings a new track, so no crossfade would raise the volume by
    /// itself. The music must return in about a second, in the track already there: near half after
    /// 0.5 seconds, full after 1.1.
    /// </summary>
    [Theory]
    [InlineData("the same place")]
    [InlineData("a place without a track")]
    [InlineData("another room with the same track")]
    [InlineData("a passage")]
    public void Music_that_was_faded_out_comes_back(string next)
    {
        EventManager events = EventManager.Instance;
        Bgm.FadeOut(0.6f);
        _driver.Run(0.7f);
        Assert.Equal(0, _track.CurrentBaseVolume);
        if (next == "a passage")
            events.OnRoomEnter?.Invoke(new Room(default, RoomType.Passage, 9, 0, 1));
        else
            Bgm.Raise(
                BgmEvent.EnterRoom,
                next switch
                {
                    "the same place" => Combat,
                    "a place without a track" => new(RoomType.Boss, StageType.StoneDaily),
                    _ => Combat with { RoomType = RoomType.CombatWithSecret },
                }
            );
        _driver.Run(0.5f);
        Assert.InRange(_track.CurrentBaseVolume, 0.4f, 0.6f);
        _driver.Run(0.6f);
        Assert.Equal((1, 1, 1), (_track.CurrentBaseVolume, _track.CurrentVolumeMultiplier, _track.PlayingTracks));
    }

    /// <summary>
    /// The second event comes 0.2 seconds into the return. It must not leave the volume where it
    /// stood then.
    /// </summary>
    [Fact]
    public void A_second_event_does_not_keep_music_from_coming_back()
    {
        Bgm.FadeOut(0.6f);
        _driver.Run(0.7f);
        Bgm.Raise(BgmEvent.EnterRoom, Combat);
        _driver.Run(0.2f);
        Bgm.Raise(BgmEvent.EnterRoom, Combat);
        _driver.Run(1);
        Assert.Equal((1, 1), (_track.CurrentBaseVolume, _track.CurrentVolumeMultiplier));
    }

    /// <summary>
    /// The multiplier is halfway from 1 to 0 when the other fade begins, and stays there. The
    /// tolerance allows for the step at which it was caught.
    /// </summary>
    [Fact]
    public void A_fade_of_the_volume_stops_that_of_the_multiplier_where_it_stands()
    {
        _track.FadeVolumeMultiplier(0, 1);
        _driver.Run(0.5f);
        _track.FadeBaseVolume(0.5f, 0.2f);
        _driver.Run(1);
        Assert.Equal(0.5f, _track.CurrentVolumeMultiplier, 0.01f);
        Assert.Equal(0.5f, _track.CurrentBaseVolume);
    }

    /// <summary>
    /// During a crossfade this is already the incoming track; it is null when there is no clip.
    /// </summary>
    string? Playing => _track.CurrentClip?.Name;
}
