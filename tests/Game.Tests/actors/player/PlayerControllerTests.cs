/*
 * Plays the hero through keys, touches, clicks and popups, and checks where he stands, which cells
 * name him and what is drawn. The tests drive the game of the base class: they press, let time
 * run, then compare. Where the rate of pictures matters, PlayTo feeds the input that is due by a
 * moment and then draws that moment. Fight does this in a game of its own and returns a log to
 * compare. In the long random test Revive undoes each death so that play can go on, and Held finds
 * cells that were not given back.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class PlayerControllerTests : HeroGround
{
    [Fact]
    public void It_walks_by_keys_and_by_touch()
    {
        Driver.Open<FixedCanvasManager>();
        Driver.Press(Key.D);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2(5, 4), Hero.Object.Position);
        // The pad comes with the first touch.
        Driver.Tap(Driver.Find<Camera>().ToCanvas(new(5, 2)));
        // The hero already stands on (5, 4) from the key, so the button has to take him to (5, 3).
        Driver.Click(Driver.Find<VirtualController>().downButton);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2(5, 3), Hero.Object.Position);
    }

    [Fact]
    public void While_the_settings_are_open_no_key_moves_the_hero()
    {
        Driver.Click(Driver.Open<FixedCanvasManager>().panels.battlePanelRoot.settingsButton);
        Driver.Run(0.5f);
        Driver.Press(Key.D);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2(4, 4), Hero.Object.Position);
        // The popup has to close and settle before the second press. Ending on (5, 4) and not on
        // (6, 4) also shows that the press made behind the popup was dropped, not kept for later.
        Driver.Click(Driver.Find<SettingsPopupUI>().back);
        Driver.Run(0.5f);
        Driver.Press(Key.D);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2(5, 4), Hero.Object.Position);
    }

    [Fact]
    public void Where_time_goes_on_behind_a_popup_keys_lead_through_its_buttons_alone()
    {
        Driver.Open<FixedCanvasManager>();
        Popups.Get<EventModePopupUI>().Open();
        Driver.Run(0.5f);
        Driver.Press(Key.A);
        Driver.Run(0.5f);
        // The clock still runs at full speed, so it is the popup that holds the hero back, not
        // stopped time.
        Assert.Equal(1, Driver.Game.Clock.Scale);
        Assert.Equal(new Vector2(4, 4), Hero.Object.Position);
    }

    /// <summary>Whatever he did was meant for the boss.</summary>
    [Theory]
    [InlineData(RoomType.Combat, true)]
    [InlineData(RoomType.Boss, false)]
    public void When_a_boss_falls_the_hero_stops(RoomType type, bool goesOn)
    {
        RoomController room = Driver.MakeRoom(type);
        Enemy foe = Driver.Put<Enemy>("sparring-foe", 8, 8);
        // The foe counts towards the clear, so its death clears the room in both cases, and only
        // the room type decides whether the charge goes on.
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        Driver.Find<GameManager>().EnterRoom(room);
        Driver.KeyDown(Key.D);
        Driver.Run(0.4f);
        Assert.True(Hero.thisController.isCharging);
        // The key is still down and no step runs before the check, so the charge has to end within
        // this very call.
        foe.HealthSystem.ForceKill();
        Assert.Equal((true, goesOn), (room.IsCleared, Hero.thisController.isCharging));
    }

    [Fact]
    public void A_step_out_of_the_red_is_seen_at_once()
    {
        DangerArea.Show(Driver[4, 4], 3);
        // The cell changes before the press of 0.09 s is over. The body then has 0.055 s more to
        // get past 4.5, halfway between the two cells.
        Driver.Press(Key.D, 0.09f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
        Driver.StepUntil(() => Hero.Object.Position.X >= 4.5f, maxSeconds: 0.055f);
    }

    [Fact]
    public void A_foe_falls_under_its_blows_and_all_of_it_is_heard()
    {
        Enemy foe = Driver.Put<Enemy>("panic", 2, 4);
        List<string?> heard = Driver.Listen();
        // The foe starts two cells away, so a press may be spent on a step. The limit of 20 ends
        // the loop even if the foe does not fall.
        for (int blow = 0; blow < 20 && foe.IsAlive; blow++)
        {
            Driver.Press(Key.A);
            Driver.Run(0.4f);
        }
        Driver.Run(2);
        Assert.False(foe.IsActive);
        // Only the hero is left, and no number, spark or shot.
        Assert.Equal(1, Driver.Game.Pool.Outstanding);
        // The first set is the larger one: all four names must have been heard, while other sounds
        // may be among them.
        Assert.Subset(
            heard.ToHashSet(),
            new HashSet<string?> { "warrior/move", "warrior/attack", "spirit/hit", "spirit/death" }
        );
    }

    [Theory]
    [InlineData(30, 0.001)]
    [InlineData(30, 0.1)]
    [InlineData(60, 0.05)]
    [InlineData(144, 0.003)]
    public void A_tap_is_seen_at_once_however_short_it_was(int picturesPerSecond, double seconds)
    {
        // At 30 pictures per second a tap of 0.001 s lasts from 0.0501 to 0.0511, wholly between
        // the pictures at 0.033 and 0.067. Both events then reach the game before the same
        // picture.
        double start = Driver.Game.Clock.RealTime,
            down = start + 0.0501,
            up = down + seconds;
        int late = 0;
        var events = new Queue<InputEvent>([new(down, InputKind.KeyDown, Key.D), new(up, InputKind.KeyUp, Key.D)]);
        for (int picture = 1; ((Figure)Hero.Renderer).Pose.Clip.Name == "idle"; picture++)
        {
            double now = start + picture / (double)picturesPerSecond;
            PlayTo(now, Driver, events);
            // He may still stand idle in two pictures after the key was up.
            if (now > up)
                Assert.InRange(++late, 1, 3);
        }
        // Zero would mean that the idle clip had ended in a picture no later than the release, and
        // that nothing after it was looked at.
        Assert.NotEqual(0, late);
    }

    [Fact]
    public void He_turns_at_once_to_where_a_press_leads_and_to_whoever_strikes_him()
    {
        float Side() => MathF.Sign(Hero.ChildTransform.LocalScale.X);
        float left = Side();
        Driver.KeyDown(Key.D);
        Driver.Step();
        Assert.Equal((-left, true), (Side(), Hero.ChildTransform.LocalPosition.X < 0));
        Driver.KeyUp(Key.D);
        Driver.Run(0.5f);
        // A blow that travels towards positive X comes from the other side, so he has to face as
        // he did at first, before another step runs.
        Hero.HealthSystem.TakeDamage(new() { DamageAmount = 1, IncomingDirection = Vector3.UnitX });
        Assert.Equal(left, Side());
    }

    [Fact]
    public void A_step_on_the_spot_keeps_the_cell()
    {
        Grid own = Hero.ThisGrid,
            taken = Driver[own.x + 1, own.y];
        // The enemy stands far off on (0, 0) but reserves the cell to the right, so the hero
        // cannot get it.
        Assert.True(taken.Reserve(Driver.Put<Enemy>("panic", 0, 0)));
        for (int hops = 0; hops < 2; hops++)
        {
            Driver.Press(Key.D, 0.02f);
            Assert.Equal(CharacterState.Moving, Hero.CurrentState);
            Driver.Run(0.3f);
            // The refused step must leave him on his own cell without a reservation there. The
            // second round shows that the first one left nothing that blocks another try.
            Assert.Equal((own, Hero, null), (Hero.ThisGrid, own.GridEntity, own.ReservedBy));
        }
    }

    [Fact]
    public void A_step_that_a_popup_cuts_short_leaves_no_hero_behind()
    {
        Grid from = Hero.ThisGrid;
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        Driver.Press(Key.D, 0.02f);
        Driver.Run(0.03f);
        // The popup opens about 0.05 s after the press, while the step to the right is still under
        // way.
        popup.Open(null, null);
        Driver.Run(0.5f);
        Driver.Press(Key.A);
        popup.GoBack();
        Driver.StepUntil(() => !GameManager.Instance.onPopupOpen, maxSeconds: 2);
        Driver.Press(Key.S, 0.02f);
        Driver.Run(0.5f);
        // One cell right and one down: the interrupted step is completed and the later press of S
        // counts. The press of A behind the popup does not, or X would be back where it began.
        Assert.Equal(from.pos + new Vector2Int(1, -1), Cell);
        Assert.Equal([Cell], Held());
    }

    [Fact]
    public void The_same_presses_give_the_same_fight_at_any_number_of_pictures()
    {
        string slow = Fight(30);
        Assert.Equal(slow, Fight(60));
        Assert.Equal(slow, Fight(144));
        // Without this, three logs with hardly a line in them would pass as the same fight.
        Assert.True(slow.Split('\n').Length > 20, slow);
    }

    [Fact]
    public void A_thousand_presses_popups_rooms_and_deaths_leave_the_hero_whole()
    {
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        GameManager game = GameManager.Instance;
        var room = new Room(default, RoomType.Combat, 9, 0, 1);
        // The fixed seed repeats the same actions in each run, so the number in the failure
        // message leads back to the same moment.
        var player = new SeededChance(11);
        for (int i = 0; i < 1000; i++)
        {
            // Draws from 0 to 5 bring a popup, a room change, a stun, a hit or a push. Any higher
            // draw presses a key, so walking and fighting make up the bulk.
            switch (player.Next(0, 24))
            {
                case 0 when popup.Object.IsActive:
                    popup.GoBack();
                    break;
                case 0:
                    popup.Open(null, null);
                    break;
                case 1:
                    game.BroadcastRoomExit(room);
                    break;
                case 2:
                    game.BroadcastRoomStart(room);
                    break;
                case 3:
                    Hero.ConditionHandler.AddEffect(StatusType.Stun, 0, Hero, this);
                    break;
                case 4:
                    Hero.HealthSystem.TakeDamage(Fighters.Hit(30));
                    break;
                case 5:
                    Hero.MoveSystem.PushMoveTo(Driver[player.Next(0, 9), player.Next(0, 9)]);
                    break;
                default:
                    Key key = player.Pick([Key.A, Key.D, Key.S, Key.W]);
                    Driver.KeyDown(key);
                    Driver.Run(player.Next(0, 6) == 0 ? player.Between(0.2f, 1) : player.Between(0, 0.12f));
                    Driver.KeyUp(key);
                    break;
            }
            Driver.Run(player.Between(0, 0.2f));
            // The revival has to come before the check below, which wants a hero who stands on a
            // cell that names him in turn.
            if (Hero.CurrentHp == 0)
                Revive();
            Assert.True(Hero.ThisGrid is { } cell && cell.GridEntity == Hero, $"after {i} it stands nowhere");
        }
        if (popup.Object.IsActive)
            popup.GoBack();
        // The last random action may have been a room exit or an open popup, so both are undone
        // before he is expected to be at rest.
        game.BroadcastRoomStart(room);
        Driver.Run(4);
        Assert.Equal(
            (CharacterState.Idle, false, false),
            (Hero.CurrentState, Hero.HealthSystem.IsImmortal, game.InGamePlayPauseCheck())
        );
        Assert.Equal([Cell], Held());
        // Being idle is not enough: a held key must still bring him to a charge.
        Driver.KeyDown(Key.D);
        Driver.Run(0.3f);
        Assert.Equal(CharacterState.Casting, Hero.CurrentState);
    }

    /// <summary>Twenty seconds of random presses among four enemies, and a line for all that happened.</summary>
    static string Fight(int picturesPerSecond)
    {
        const int Seconds = 20;
        using var driver = GameDriver.Start("ground", seed: 3);
        Player hero = driver.Put<Player>("warrior", 4, 4);
        foreach ((int x, int y) in new[] { (3, 4), (6, 4), (4, 6), (4, 1) })
            driver.Put<Enemy>("panic", x, y);
        var told = new List<string>();
        HealthSystem.OnAnyDamageApplied += (health, hit) =>
            told.Add($"{driver.Game.Clock.Step}: {health.Name} loses {hit.DamageToHealth}");
        // Position and state go into the log at every tenth step, so two fights also differ when
        // he only walks another way. Steps are counted, not pictures, which keeps the lines
        // comparable.
        driver.Game.StepBegins += () =>
        {
            if (driver.Game.Clock.Step % 10 == 0)
                told.Add($"{driver.Game.Clock.Step}: {hero.Object.Position} {hero.CurrentState}");
        };
        // The same seed presses the same keys each time.
        var player = new SeededChance(8);
        double start = driver.Game.Clock.RealTime,
            time = start;
        var events = new Queue<InputEvent>();
        // All input is laid out beforehand with its own times, whatever the rate of pictures. Time
        // only grows, so the queue is in order, as PlayTo needs it. Events after the last picture
        // stay unused.
        while (time < start + Seconds)
        {
            Key key = player.Pick([Key.A, Key.D, Key.S, Key.W]);
            events.Enqueue(new(time += player.Between(0, 0.2f), InputKind.KeyDown, key));
            events.Enqueue(
                new(
                    time += player.Next(0, 5) == 0 ? player.Between(0.2f, 1.2f) : player.Between(0, 0.15f),
                    InputKind.KeyUp,
                    key
                )
            );
        }
        // Each moment is computed from the start, not summed up, so 600 pictures at 30 per second
        // and 2880 at 144 both end at 20 seconds.
        for (int picture = 1; picture <= Seconds * picturesPerSecond; picture++)
            PlayTo(start + picture / (double)picturesPerSecond, driver, events);
        // The last picture may end a few steps earlier or later.
        return string.Join(
            '\n',
            told.Where(line => int.Parse(line[..line.IndexOf(':')]) < Seconds * Clock.StepsPerSecond - 10)
        );
    }

    /// <summary>The cells that name the hero.</summary>
    List<Vector2Int> Held()
    {
        var held = new List<Vector2Int>();
        // A reservation counts as much as standing there, so a step that was cut short and kept
        // its target shows up as a second cell.
        for (int x = 0; x < 9; x++)
        for (int y = 0; y < 9; y++)
            if (Driver[x, y].GridEntity == Hero || Driver[x, y].ReservedBy == Hero)
                held.Add(new(x, y));
        return held;
    }

    /// <summary>Gives the game what has happened by then, and shows the picture of that moment.</summary>
    static void PlayTo(double now, GameDriver driver, Queue<InputEvent> events)
    {
        // Input goes in before the step, and an event at exactly this moment still belongs to this
        // picture. An empty queue ends the loop.
        while (events.TryPeek(out InputEvent next) && next.Time <= now)
            driver.Input.Feed(events.Dequeue());
        driver.StepToPicture(now);
    }

    /// <summary>Brings the hero back, and lets him come back once more the next time.</summary>
    void Revive()
    {
        ResurrectPopupUI popup = Popups.Get<ResurrectPopupUI>();
        Driver.StepUntil(() => popup.Object.IsActive, maxSeconds: 4);
        Driver.Run(1.2f);
        Driver.Click(popup.AdFreeReviveButton); // Without ads, this one is shown.
        Driver.StepUntil(() => Hero.CurrentHp > 0, maxSeconds: 2);
        Hero.HealthSystem.RestoreFullHealth();
        // A hero comes back only once by himself, so without this the next death would bring no
        // popup and the wait above would be in vain.
        Hero.ResurrectionAvailable = true;
    }
}
