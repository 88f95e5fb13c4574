/*
 * One hero and three enemies get random conditions for sixty seconds of play, mixed with moves,
 * pushes, teleports and cancelled actions. After each step Look compares what is seen of a
 * character with the statuses it has. In the end the conditions are released, and attack, speed
 * and the number of objects taken from the pool must be back at the values noted before the first
 * one.
 */
using Engine;
using Xunit;

/// <summary>
/// Every condition there is, on heroes and enemies at random: what a status does lasts exactly as long as the status.
/// </summary>
public sealed class ConditionCrowdTests
{
    /// <summary>
    /// None is left out, so a draw from this list always names a real status.
    /// </summary>
    static readonly StatusType[] _all = [.. Enum.GetValues<StatusType>().Where(status => status != StatusType.None)];

    [Fact]
    public void Nothing_of_a_condition_outlasts_it()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior");
        ObjectPoolManager pool = ground.Manager<ObjectPoolManager>();
        var chance = new SeededChance(5);
        Enemy[] foes = [ground.PutTarget(3, 0), ground.PutTarget(4), ground.PutTarget(5, 2)];
        // Look expects an enemy without a hindering status to think, so the random part may only
        // begin once the AI of all three is active.
        ground.StepUntil(() => foes.All(foe => foe.aiMachine.IsActiveAI), maxSeconds: 2);
        Character[] everybody = [hero, .. foes];
        object[] owners = [new(), new(), "somebody"];
        // Noted before the first condition. The comparison at the end is exact, so even a small
        // remainder of a bonus or a slowdown would show.
        float[] attack = [.. everybody.Select(who => who.AttackDamage)],
            speed = [.. everybody.Select(who => who.MoveSpeed)];
        int calm = pool.OutstandingTotal;
        // Look fails for whoever has died, so the hero mustn't be killed by the enemies or the
        // conditions.
        hero.HealthSystem.SetCheatImmortal(true);

        for (int step = 0; step < 60 * Clock.StepsPerSecond; step++)
        {
            Character who = everybody[chance.Next(0, everybody.Length)];
            object owner = owners[chance.Next(0, owners.Length)];
            switch (chance.Next(0, 200))
            {
                // One step in twenty adds a condition. It lasts 0 to 4, so a duration of zero is
                // tried as well, and the one who causes it may be the one who gets it.
                case < 10:
                    who.ConditionHandler.AddEffect(
                        _all[chance.Next(0, _all.Length)],
                        chance.Next(0, 5),
                        everybody[chance.Next(0, everybody.Length)],
                        owner
                    );
                    break;
                case 10:
                    who.ConditionHandler.RemoveEffectsByOwner(owner);
                    break;
                case 11:
                    who.MoveSystem.PushMoveTo(ground[chance.Next(0, 8), chance.Next(0, 3)]);
                    break;
                case 12:
                    who.CancelCurrentAction();
                    break;
                // For the hero or a groggy enemy the guard fails, no other case takes 13, and
                // nothing is done in this step.
                case 13 when who is Enemy && !who.ConditionHandler.HasStatus(StatusType.Groggy):
                    who.Object.IsOn = false;
                    who.Object.IsOn = true;
                    break;
                case 14:
                    who.PerformMoveAction(ground[chance.Next(0, 8), chance.Next(0, 3)]);
                    break;
                case 15:
                    who.TeleportToGrid(ground[chance.Next(0, 8), chance.Next(0, 3)]);
                    break;
                case 16:
                    hero.CancelCurrentActionAndIdle(chance.Next(0, 2) == 0, true);
                    break;
            }
            ground.Game.Step();
            // Everybody is looked at, not only the one chosen above, because conditions also run
            // out on the others.
            foreach (Character one in everybody)
                Look(one, step);
        }
        foreach (Character one in everybody)
            one.ConditionHandler.ReleaseAllConditions();
        // A second is left for what still has to end or return to the pool after the release.
        ground.Run(1);
        Assert.Equal(attack, everybody.Select(who => who.AttackDamage));
        Assert.Equal(speed, everybody.Select(who => who.MoveSpeed));
        Assert.Equal(calm, pool.OutstandingTotal);
        Assert.Empty(ground.Log.Warnings);
    }

    static void Look(Character one, int step)
    {
        if (one.IsDie)
            Assert.Fail($"Step {step}: {one} has died, so it shows nothing more.");
        ConditionHandler conditions = one.ConditionHandler;
        // Freeze, stun and groggy each stop an enemy's thinking, but only freeze stops the
        // animation.
        bool isFrozen = conditions.HasStatus(StatusType.Freeze),
            isHelpless = isFrozen || conditions.HasStatus(StatusType.Stun) || conditions.HasStatus(StatusType.Groggy);
        // The comparison fails both ways: if the animation stands still without the status, and if
        // it plays in spite of it. The checks below work alike.
        if (one.Animator.Speed == 0 != isFrozen)
            Assert.Fail($"Step {step}: {one} plays at {one.Animator.Speed}, frozen: {isFrozen}.");
        if (one.Animator.GetBool("Groggy") != conditions.HasStatus(StatusType.Groggy))
            Assert.Fail($"Step {step}: {one} faints: {one.Animator.GetBool("Groggy")}.");
        // The hero has no AI to compare and isn't checked for its faction.
        if (one is not Enemy enemy)
            return;
        if (enemy.aiMachine.IsActiveAI == isHelpless)
            Assert.Fail($"Step {step}: {one} thinks: {!isHelpless}.");
        // Neutral is the side of a charmed enemy and of no other, so a charm that ends has to give
        // the former side back.
        if (enemy.HealthSystem.Faction == Faction.Neutral != conditions.HasStatus(StatusType.Charm))
            Assert.Fail($"Step {step}: {one} is {enemy.HealthSystem.Faction}.");
    }
}
