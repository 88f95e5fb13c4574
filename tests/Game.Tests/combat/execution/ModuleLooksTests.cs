/*
 * Dresses one pooled body in five looks, one after the other, and checks picture, visibility,
 * angle and clip. Look spawns an attack, catches its executor through the spawn event, plays a
 * second, reads the figure and despawns. The despawn must come before the next look, or the pool
 * could not hand out the same body.
 */
using Engine;
using Xunit;

/// <summary>One body from the pool, dressed by one attack after the other.</summary>
public sealed class ModuleLooksTests
{
    [Fact]
    public void Nothing_of_one_attack_is_seen_in_the_next()
    {
        using GameDriver ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior");
        Content content = ground.Content;
        Picture thing = content.Get<Picture>("fx/boomerang"),
            figure = content.Get<Picture>("enemies/skeleton");
        AnimatorMachine machine = content.Get<AnimatorMachine>("character");
        ModuleExecutor? first = null;

        Assert.Equal((thing, true, 90, null), Look(new() { moduleSprite = thing, moduleRotationSpeed = 90 }));
        // Leaves out the rotation that the look before had, so an angle other than 0 would be a
        // leftover.
        Assert.Equal((thing, true, 0, null), Look(new() { moduleSprite = thing }));
        // With an animator the clip plays and the rotation speed is not applied: the angle stays 0
        // despite the 90.
        Assert.Equal(
            (figure, true, 0, "idle"),
            Look(
                new()
                {
                    moduleSprite = figure,
                    animatorController = machine,
                    moduleRotationSpeed = 90,
                }
            )
        );
        Assert.Equal((figure, true, 0, null), Look(new() { moduleSprite = figure }));
        Assert.Equal((null, false, 0, null), Look(new() { moduleVisualPrefab = content.Get<Template>("fire-trail") }));

        (Picture? Picture, bool IsOn, int Degrees, string? Clip) Look(VisualData look)
        {
            ModuleExecutor? flight = null;
            AttackSystem attacks = hero.AttackSystem;
            attacks.OnModuleSpawned += Remember;
            attacks.CreateModuleExecutor(
                new()
                {
                    damageRate = 0,
                    behaviorModule = new StaticBehaviorModule(),
                    behaviorDuration = 9,
                    visualData = look,
                },
                hero,
                null,
                default
            );
            attacks.OnModuleSpawned -= Remember;
            Assert.Same(first ??= flight, flight);
            // One second at 90 degrees per second gives the 90 of the first look; rounding absorbs
            // the error of the steps.
            ground.Run(1);
            var seen = flight.visual.Get<Figure>();
            var state = (seen.picture, seen.IsOn, (int)MathF.Round(seen.Object.LocalAngle), seen.Pose.Clip?.Name);
            flight.DespawnWithoutEndEffects();
            return state;

            void Remember(AttackInstance _, ModuleExecutor executor) => flight = executor;
        }
    }
}
