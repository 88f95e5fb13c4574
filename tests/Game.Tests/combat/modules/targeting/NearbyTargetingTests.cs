/*
 * Checks the modules that search around a caster or a target: for enemies by distance, for shapes
 * around the enemy found, for random cells and for weak allies. Most results go through
 * Pictures.Draw, where digits give the order of hits, a later digit covers an earlier one on the
 * same cell, "none" means a null result and "empty" one without places. Chance is replaced by
 * LastChance, so the random searches have one right answer. Two more tests look at the targets
 * themselves and at the memory a search uses.
 */
using Xunit;

/// <summary>
/// Enemies at (1, 2), (2, 3), (4, 2) and (0, 0), the last of them out of a fight; a neutral one at (2, 0); a friend of
/// the hero at (3, 2). The hero is at (2, 2).
/// </summary>
public sealed class NearbyTargetingTests
{
    [Theory, MemberData(nameof(Cases))]
    public void Each_search_finds_its_cells_in_their_order(BaseTargetingModule module, string cells)
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        // Has to be in place before the module runs, since the pictures of the random searches
        // hold only for these draws.
        ground.Game.Add<IChance>(new LastChance());
        Player hero = ground.PutHero(2, 2);
        ground.PutHero(3, 2);
        // This enemy is also the target handed to the module, so the Target... searches start from
        // (1, 2) and look for the enemies of an enemy: the two heroes and the neutral one.
        Enemy left = ground.PutEnemy(1, 2);
        ground.PutEnemy(2, 3);
        ground.PutEnemy(4, 2);
        ground.PutEnemy(2, 0).HealthSystem.ChangeFaction(Faction.Neutral);
        ground.PutEnemy(0, 0).Object.IsOn = false;
        Assert.Equal(cells, Pictures.Draw(module, hero, left));
    }

    /// <summary>
    /// Equal distances are settled by column, then from the bottom up: (1, 2) comes before (2, 3),
    /// and the neutral one at (2, 0) before (4, 2). The enemy at (0, 0) is missing from the
    /// searches for enemies but is number 5 in the one for grids. With two areas, shared cells keep
    /// their first number: 9 + 9 - 4 = 14 cells, so the last is e.
    /// </summary>
    public static TheoryData<BaseTargetingModule, string> Cases =>
        new()
        {
            { new CasterNearestEnemiesTargetingModule(), "..... ..2.. .1... ..... ....." },
            {
                new CasterNearestEnemiesTargetingModule { maxTargets = 9 },
                "..... ..2.. .1..4 ..... ..3.."
            },
            {
                new CasterNearestEnemiesTargetingModule { maxTargets = 9, range = 1 },
                "..... ..2.. .1... ..... ....."
            },
            {
                new CasterNearestEnemiesTargetingModule { maxTargets = 0 },
                "none"
            },
            {
                new CasterNearestEnemiesTargetingModule { shuffleOnSameDistance = true, maxTargets = 1 },
                "..... ..1.. ..... ..... ....."
            },
            {
                new CasterNearestEnemiesGridTargetingModule { maxTargets = 9 },
                "..... ..2.. .1..4 ..... 5.3.."
            },
            {
                new TargetNearestEnemiesTargetingModule { range = 0 },
                "none"
            },
            {
                new TargetNearestEnemiesTargetingModule { maxTargets = 9 },
                "..... ..... ..12. ..... ..3.."
            },
            {
                new TargetNearestEnemiesGridTargetingModule { maxTargets = 1 },
                "..... ..... ..1.. ..... ....."
            },
            { new CasterNearestEnemyCrossGridTargetingModule(), "..... .1... 3.4.. .2... ....." },
            {
                new CasterNearestEnemyCrossGridTargetingModule { crossRadius = 0 },
                "none"
            },
            {
                new CasterNearestEnemyXRangeTargetingModule { includeEnemyGrid = true },
                "..... 4.2.. .1... 5.3.. ....."
            },
            { new CasterNearestEnemyLineGridTargetingModule(), ".3... .2... 6178. .4... .5..." },
            {
                new CasterNearestEnemyLineGridTargetingModule { lineRange = 1 },
                "..... ..... .1... ..... ....."
            },
            {
                new CasterNearestEnemiesAreaTargetingModule { maxTargets = 1, includeDiagonal = false },
                "..... .4... 215.. .3... ....."
            },
            {
                new CasterNearestEnemiesAreaTargetingModule { maxTargets = 2 },
                ".abe. 469d. 318c. 257.. ....."
            },
            {
                new CasterRandomNearbyGridTargetingModule { searchRadius = 1, pickCount = 9 },
                "..... ..3.. .1.4. ..2.. ....."
            },
            {
                new CasterRandomNearbyGridTargetingModule
                {
                    // Of the four neighbours only (2, 1) has nobody on it, so one cell is found
                    // although nine are asked for.
                    searchRadius = 1,
                    pickCount = 9,
                    requireEmpty = true,
                },
                "..... ..... ..... ..1.. ....."
            },
            {
                new CasterRandomNearbyGridTargetingModule
                {
                    // Without diagonals the square shrinks to the four neighbours, and the first
                    // two of them by column are taken.
                    searchRadius = 1,
                    pickCount = 2,
                    useSquareRange = true,
                    includeDiagonal = false,
                },
                "..... ..... .1... ..2.. ....."
            },
            {
                new CasterRandomNearbyGridTargetingModule
                {
                    // All three picks fall on the last candidate, (3, 2), so only the 3 can be
                    // seen there.
                    searchRadius = 1,
                    pickCount = 3,
                    allowDuplicates = true,
                },
                "..... ..... ...3. ..... ....."
            },
            {
                new CasterRandomNearbyGridTargetingModule
                {
                    // Each pick bars the cells next to it. After (1, 1) both (1, 2) and (2, 1) are
                    // out, and in the end only the four corners remain.
                    searchRadius = 1,
                    pickCount = 9,
                    useSquareRange = true,
                    spreadRandomPicks = true,
                    spreadExclusionRadius = 1,
                },
                "..... .2.4. ..... .1.3. ....."
            },
            {
                new CasterRandomNearbyGridTargetingModule
                {
                    // The search moves to (4, 4), where just two neighbours lie on the floor. The
                    // middle of the search isn't a candidate itself.
                    searchRadius = 1,
                    pickCount = 9,
                    originOffset = new(2, 2),
                },
                "...1. ....2 ..... ..... ....."
            },
            {
                new CasterEnemyAndRandomNearbyGridTargetingModule { searchRadius = 1 },
                "..... ..3.. .1... ..2.. ....."
            },
            {
                new CasterEnemyAndRandomNearbyGridTargetingModule
                {
                    // The enemy's cell is hit first and may be drawn again, so the 2 covers the 1.
                    searchRadius = 1,
                    randomPickCount = 1,
                    excludeEnemyTargetFromRandom = false,
                },
                "..... ..... .2... ..... ....."
            },
            {
                new CasterEnemyAndRandomNearbyGridTargetingModule
                {
                    // The enemy's cell bars its surroundings too, diagonals included. That rules
                    // out (2, 1) and (2, 3) and leaves only (3, 2).
                    searchRadius = 1,
                    spreadRandomPicks = true,
                    spreadExclusionRadius = 1,
                },
                "..... ..... .1.2. ..... ....."
            },
            {
                new TargetRandomNearbyGridTargetingModule { searchRadius = 1, pickCount = 9 },
                "..... .3... 1.4.. .2... ....."
            },
            {
                new TargetRandomNearbyGridTargetingModule { searchRadius = 1, pickCount = 0 },
                "none"
            },
        };

    [Fact]
    public void Who_covers_several_cells_is_hit_once_and_the_fallen_never()
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        Player hero = ground.PutHero(2, 2);
        Enemy large = ground.PutEnemy(0, 3);
        // One enemy now stands on three cells, and a search that goes cell by cell would meet it
        // three times.
        ground[1, 3].GridEntity = ground[1, 4].GridEntity = large;
        ground.PutEnemy(3, 2).HealthSystem.ForceKill();
        Assert.Equal(
            [large],
            new CasterNearestEnemiesTargetingModule { maxTargets = 9 }
                .FindTargets(new(hero.Object, null, default))
                .Targets
        );
    }

    /// <summary>
    /// An ally at 50 is weak enough and one at 51 is not. The caster counts as its own ally and
    /// wins with 30 against 40. When nobody qualifies, the result is there but has no places.
    /// </summary>
    [Theory]
    [InlineData(30, 40, "..... ..... ..1.. ..... .....")]
    [InlineData(80, 50, "..... ..... ...1. ..... .....")]
    [InlineData(100, 51, "empty")]
    public void Help_goes_to_the_weakest_of_ones_own(int casterHealth, int friendHealth, string cells)
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        Player hero = ground.PutHero(2, 2),
            friend = ground.PutHero(3, 2);
        // The weakest of all is an enemy, who must not be chosen in any row.
        ground.PutEnemy(1, 2).HealthSystem.SetCurrentHealth(1, 0);
        hero.HealthSystem.SetCurrentHealth(casterHealth, 0);
        friend.HealthSystem.SetCurrentHealth(friendHealth, 0);
        Assert.Equal(cells, Pictures.Draw(new CasterNearbyLowHpAllyTargetingModule(), hero));
    }

    [Fact]
    public void A_search_costs_no_more_than_its_answer()
    {
        using var ground = GameDriver.Start("ground").LayFloor(9, 9);
        Player hero = ground.PutHero(4, 4);
        // 27 enemies for an answer of two places: memory that grew with the number of candidates
        // would break the limit.
        for (int x = 0; x < 9; x++)
        for (int y = 0; y < 3; y++)
            ground.PutEnemy(x, y);
        var module = new CasterNearestEnemiesTargetingModule { range = 4 };
        var aim = new TargetingContext(hero.Object, null, default);
        // Runs once unmeasured, so that whatever is set up on first use doesn't count.
        Search();
        // The result, its list and the two places in that.
        Assert.InRange(Garbage.Of(Search) / 100, 0, 120);

        // Uses a module and a context made outside, so neither of them is part of what is
        // measured.
        void Search()
        {
            for (int i = 0; i < 100; i++)
                module.FindTargets(aim);
        }
    }

    sealed class LastChance : IChance
    {
        public float Part() => 0;

        public double NextDouble() => 0;

        /// <summary>
        /// Draws the highest number allowed. A shuffle that goes from the back and swaps each place
        /// with the one drawn then changes nothing, while a single pick takes the last candidate.
        /// </summary>
        public int Next(int least, int below) => below - 1;
    }
}
