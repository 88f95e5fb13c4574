/*
 * Plays the same stages again and again with a hero raised to a wanted strength, and prints for
 * each stage how often he won. Try goes through the stages, and TryOne starts a new game for each
 * attempt, so nothing carries over but the count and the findings. Begin prepares hero, purse and
 * blessings and enters the stage; then a Venture plays it and calls Strengthen again through
 * Entered. A lost attempt is a result and no error: only errors of the game and timeouts make the
 * trial fail.
 */
using System.Globalization;

/// <summary>
/// How often a hero of a given strength wins the stages of a chapter, or the levels of a special mode, without a camp
/// and an account.
/// </summary>
sealed class StageTries(int from, int to, string[]? strength, int tries, int seed, string of, int looking, string hero)
{
    const float LongestWaitSeconds = 60;

    /// <summary>
    /// Attack, health and power, in the form that Strength.Parse reads.
    /// </summary>
    const string OfNewcomer = "43/600/646";

    /// <summary>
    /// As much more as altars and Hazel's counter make of him before each run, by months that were played with them.
    /// </summary>
    const float MoreFromCamp = 0.16f;
    const int Gold = 5,
        Keys = 3,
        Pickaxes = 10,
        BlessingsOfCamp = 2;

    readonly Findings _wrong = new();

    /// <param name="strength">For the first stage, or for each one, as --month tells it.</param>
    [Trial(
        "--tries",
        "tries each stage from one to another so many times, with a hero of that attack/health/power; in one "
            + "chapter and difficulty, or each level of a special mode such as GoldenGhoul, or of a challenge such as "
            + "classic_002"
    )]
    public static int Play(
        int from = 1,
        int to = 1,
        string[]? strength = null,
        int tries = 1,
        int seed = 1,
        string of = "main_001 Normal",
        int looking = 90,
        string hero = "Warrior"
    ) => new StageTries(from, to, strength, tries, seed, of, looking, hero).Try();

    int Try()
    {
        strength ??= [OfNewcomer];
        for (int stage = from; stage <= to; stage++)
            TryOne(stage);
        return _wrong.Count == 0 ? 0 : 1;
    }

    /// <summary>
    /// The hero is chosen before the stage begins. The purse is filled only after that, so these
    /// amounts hold whatever the beginning did to it. Strengthening comes last, and its result is
    /// the power that is reported.
    /// </summary>
    float Begin(GameDriver driver, Random chance, int stage, Strength wanted)
    {
        GameManager game = driver.Find<GameManager>();
        driver.StepUntil(() => game is { CurrentRoom: not null, onTransition: false }, LongestWaitSeconds);
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.Server.unlockedBlessingItemIds = [.. driver.Content.All<Bless>().Select(one => one.itemID)];
        game.TryChangePlayer(Enum.Parse<PlayerType>(hero), -1);
        Enter(driver, stage);
        SaveLoadDataManager.InventoryRuntime purse = save.Runtime.inventory;
        purse.gold = Gold;
        purse.keys = Keys;
        purse.pickaxes = Pickaxes;
        for (int gift = 0; gift < BlessingsOfCamp; gift++)
            WonBlessing.Lay(driver, chance);
        return Strengthen(driver, game.ActivePlayer ?? throw new InvalidOperationException("Nobody plays."), wanted);
    }

    /// <summary>
    /// Three kinds of text lead here. The id of a challenge gives the mode Classic and no route;
    /// the name of a mode gives that mode and no route; anything else, such as "main_001 Normal",
    /// must match exactly one campaign route, or Single throws, which TryOne does not catch. Stages
    /// count from 1 and routes from 0, so stage 3 looks for index 2.
    /// </summary>
    void Enter(GameDriver driver, int stage)
    {
        GameManager game = driver.Find<GameManager>();
        StageManager stages = driver.Find<StageManager>();
        ChallengeChapterDefinition? challenge = stages.challengeChapterDefinitions.SingleOrDefault(one =>
            one.ChapterId == of
        );
        CampaignStageRoute? route = Enum.TryParse(
            challenge is null ? of : nameof(GameModeType.Classic),
            out GameModeType mode
        )
            ? null
            : Stages
                .Routes(stages.CampaignCatalog)
                .Single(one => $"{one.chapterId} {one.difficulty}" == of && one.stageIndex == stage - 1);
        bool hasBegun = false;
        driver
            .Find<TransitionCanvasManager>()
            .TransitionOnly(() =>
            {
                StageEntry.Begin(mode, route, route is null ? stage : 0, challenge);
                hasBegun = true;
            });
        // The phase alone is not enough: the room from before the transition could satisfy it
        // before the stage has begun.
        driver.StepUntil(() => hasBegun && game.CurrentRoomPhase != GameManager.RoomPhase.None, LongestWaitSeconds);
    }

    /// <summary>Also when the next part of a challenge has made him anew.</summary>
    /// <returns>His power then.</returns>
    static float Strengthen(GameDriver driver, Player who, Strength wanted)
    {
        // Does nothing for a hero who already has nine tenths of the wanted power, so it may be
        // called again at any time, and only one who was made anew is raised again.
        if (who is { AttributeSystem: var own, HealthSystem: var health } && own.GetCombatPower() < wanted.Power * 0.9f)
        {
            // Growing changes the greatest health, so his share of it is kept: 300 of 600 becomes
            // 348 of 696. At least 1 is left, so that rounding down can't set him to zero.
            float part = health.CurrentHp / (float)Math.Max(1, health.MaxHp);
            Grow(own, wanted);
            driver
                .Find<GameManager>()
                .RefreshRecommendedPowerDamageReduction(who, driver.Find<SaveLoadDataManager>().CurrentStage);
            health.SetCurrentHealth(Math.Max(1, (int)(part * health.MaxHp)), health.CurrentShield, 0);
        }
        return who.AttributeSystem.GetCombatPower();
    }

    static void Grow(AttributeSystem own, Strength wanted)
    {
        (float attack, float health, float power) = wanted;
        // The type serves as the mark of all modifiers added here. Taking them off first keeps a
        // second call from adding to the first.
        own.RemoveAllModifiersFromSource(typeof(StageTries));
        Add(StatType.Attack, attack - own.GetBaseStat(StatType.Attack), ModifierType.Const, StatModifierLayer.Meta);
        Add(StatType.Hp, health - own.GetBaseStat(StatType.Hp), ModifierType.Const, StatModifierLayer.Meta);
        own.ForceRecalculate();
        // All else that makes him strong.
        float more = MathF.Max(0, (power - health) / (own.GetCombatPower() - health) - 1);
        Add(StatType.AllDamage, more, ModifierType.Percent, StatModifierLayer.Meta);
        Add(StatType.Attack, MoreFromCamp, ModifierType.Percent, StatModifierLayer.Run);
        Add(StatType.Hp, MoreFromCamp, ModifierType.Percent, StatModifierLayer.Run);
        own.ForceRecalculate();

        void Add(StatType stat, float amount, ModifierType type, StatModifierLayer layer) =>
            own.AddModifier(stat, new(amount, type, typeof(StageTries), layer));
    }

    void TryOne(int stage)
    {
        // The last strength serves all further stages: from stage 3 with two strengths, stage 3
        // takes the first, and stages 4 and 5 take the second.
        Strength wanted = Strength.Parse(strength[Math.Min(stage - from, strength.Length - 1)]);
        int wins = 0;
        float power = 0;
        var falls = new List<string>();
        for (int attempt = 0; attempt < tries; attempt++)
            try
            {
                // Each stage has its own, or one bad beginning would count for all.
                int ownSeed = (seed * 100 + stage) * 100 + attempt;
                using GameDriver driver = GameDriver.Start("1.Game", seed: ownSeed);
                var chance = new Random(ownSeed);
                power = Begin(driver, chance, stage, wanted);
                var venture = new Venture(driver, chance, looking) { Entered = who => Strengthen(driver, who, wanted) };
                venture.Go();
                if (venture.IsWon)
                    wins++;
                else
                    falls.Add($"{venture}");
                _wrong.TakeErrors(driver, $"stage {stage}, try {attempt}");
            }
            catch (TimeoutException problem)
            {
                // Such an attempt is neither a win nor a fall, so the two together can be fewer
                // than the tries.
                _wrong.Add($"stage {stage}, try {attempt}: {problem.Message}");
            }
        Trials.Tell(
            new
            {
                stage,
                wins,
                tries,
                attack = wanted.Attack,
                health = wanted.Health,
                power = MathF.Round(power),
                falls,
            }
        );
    }

    readonly record struct Strength(float Attack, float Health, float Power)
    {
        /// <summary>
        /// Needs three numbers with a slash between them, and with a point as decimal sign on any
        /// machine; fewer make it throw.
        /// </summary>
        public static Strength Parse(string text)
        {
            float[] parts = [.. text.Split('/').Select(static part => float.Parse(part, CultureInfo.InvariantCulture))];
            return new(parts[0], parts[1], parts[2]);
        }
    }
}
