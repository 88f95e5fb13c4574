/*
 * Puts each hero that HeroRecords.IsHero accepts through the same trials, so a new one is tested
 * here without a case of his own. Each trial builds its own floor, puts the hero in cell (0, 1)
 * and drives him by keys or direct actions while game time runs. The checks know nothing of a
 * single hero's attacks: they look at health lost, the state he ends in, the cells he holds,
 * whether an obstacle is gone and the garbage made while he waits.
 */
using Engine;
using Xunit;

public sealed class EveryHeroTests
{
    /// <summary>All heroes, without the last value, which only counts them.</summary>
    public static TheoryData<PlayerType> All =>
        [.. Enum.GetValues<PlayerType>().Where(type => HeroRecords.IsHero(type))];

    [Theory]
    [MemberData(nameof(All))]
    public void It_steps_strikes_and_hurts_by_holding(PlayerType type)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        Player hero = ground.PutHero<Player>(Heroes.TemplateOf(type));
        Enemy foe = ground.PutTarget(2);
        ground.BeginFight(foe);
        Assert.Equal(type, hero.playerType);
        Assert.True(hero.PerformMoveAction(ground[1, 1]));
        ground.Run(0.5f);
        Assert.Same(ground[1, 1], hero.ThisGrid);

        // Several in a row: each must play its clip again, or it never strikes. Some heroes gather strength by them.
        for (int blow = 1; blow <= 4; blow++)
        {
            // The hero stands in cell 1. A blow may push its target, as the archer's does, so the
            // foe is put back beside him each time.
            foe.TeleportToGrid(ground[2, 1]);
            Assert.True(foe.LossDuring(() => ground.Strike(hero)) > 0, $"blow {blow} hit nobody");
        }
        foe.TeleportToGrid(ground[2, 1]);
        // What the last blow still does must land before LossDuring reads the health, or it would
        // count as harm done by holding.
        ground.Run(2);
        Assert.True(
            foe.LossDuring(() =>
            {
                ground.Press(Key.D, 1.2f);
                ground.Run(1.5f);
            }) > 0,
            "holding hurt nobody"
        );
        Assert.Equal(CharacterState.Idle, hero.CurrentState);
    }

    [Theory]
    [MemberData(nameof(All))]
    public void Whatever_is_pressed_it_ends_idle_on_one_cell(PlayerType type)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        Player hero = ground.PutHero<Player>(Heroes.TemplateOf(type), level: 5);
        var chance = new SeededChance(7);
        foreach (int x in new[] { 2, 3, 6 })
            ground.PutTarget(x, chance.Next(0, 3));
        for (int press = 0; press < 150; press++)
        {
            ground.Press(chance.Pick([Key.W, Key.A, Key.S, Key.D]), chance.Pick([0.02f, 0.1f, 0.3f, 0.9f, 1.6f]));
            ground.Run(chance.Between(0, 0.3f));
            if (chance.Next(0, 5) == 0)
                hero.ConditionHandler.AddEffect(StatusType.Stun, 0, null, this);
        }
        ground.Run(5);
        Grid stands = hero.ThisGrid;
        // The position is compared with the cell's own coordinates, so a step that stopped halfway
        // fails even when the state is Idle.
        Assert.Equal((CharacterState.Idle, new(stands.x, stands.y)), (hero.CurrentState, hero.Object.Position));
        // Cells he stands in and cells he has only reserved are gathered alike from the whole
        // floor. A reservation left by a broken-off step would make a second entry.
        var held = new List<Grid>();
        for (int x = 0; x < 8; x++)
        for (int y = 0; y < 3; y++)
            if (ground[x, y].GridEntity == hero || ground[x, y].ReservedBy == hero)
                held.Add(ground[x, y]);
        Assert.Equal([stands], held);
    }

    /// <summary>Only normal attacks clear spines and stars, and either can bar the whole way.</summary>
    [Theory]
    [MemberData(nameof(All))]
    public void It_gets_past_what_only_normal_attacks_clear(PlayerType type)
    {
        foreach (int level in (ReadOnlySpan<int>)[0, 5])
        foreach (string thing in (ReadOnlySpan<string>)["magra-spine", "golem-mark"])
        {
            using var ground = GameDriver.Start("ground").LayFloor(8, 3);
            ground.PutHero<Player>(Heroes.TemplateOf(type), level);
            ground.Find<GameManager>().SetState(GameManager.GameState.InRun);
            GridEntity bars = ground.Put<GridEntity>(thing, 1, 1);
            // The thing bars the cell right in front of him. He has up to six presses, a second
            // apart, and the loop ends as soon as anything else, or nothing, is in that cell.
            for (int press = 0; press < 6 && ground[1, 1].GridEntity == bars; press++)
            {
                ground.Press(Key.D);
                ground.Run(1);
            }
            Assert.True(ground[1, 1].GridEntity != bars, $"{thing} stands, level {level}");
        }
    }

    /// <summary>By then souls circle, current flows and spirits wait.</summary>
    [Theory]
    [MemberData(nameof(All))]
    public void What_he_has_gathered_costs_nothing_while_he_waits(PlayerType type)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        Player hero = ground.PutHero<Player>(Heroes.TemplateOf(type), level: 5);
        Enemy foe = ground.PutTarget(1);
        ground.BeginFight(foe);
        ground.Find<CameraController>().PrepareFollowTargetImmediate(hero.Object);
        for (int blow = 0; blow < 12; blow++)
        {
            foe.TeleportToGrid(ground[1, 1]);
            ground.Strike(hero);
        }
        // Effects of the blows get twelve seconds to settle. What is allocated until then is not
        // counted, only what the next two seconds make.
        ground.Run(12);
        Assert.Equal(0, Garbage.Of(() => ground.Run(2)));
    }
}
