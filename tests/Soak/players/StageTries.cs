using System.Globalization;

/// <summary>
/// Measures how often a hero of a given strength wins the stages of a chapter or the levels of a special mode. He has
/// no camp and no account.
/// </summary>
sealed class StageTries(int from, int to, string[]? strength, int tries, int seed, string of, int looking, string hero)
{
    const float LongestWaitSeconds = 60;

    const string OfNewcomer = "43/600/646";

    /// <summary>
    /// How much attack and health a player usually adds in the camp before each run, as --month has shown.
    /// </summary>
    const float MoreFromCamp = 0.16f;

    readonly Findings _wrong = new();

    /// <param name="strength">
    /// Attack, health and power as --month prints them, for the first stage only or for each.
    /// </param>
    /// <param name="of">A chapter with its difficulty, a special mode or a challenge.</param>
    /// <param name="looking">In how many of 100 seconds the hero pays attention to warnings.</param>
    [Trial(
        "--tries",
        "tries each stage from one to another that many times, with a hero of that attack/health/power; in "
            + "one chapter and difficulty, or each level of a special mode such as GoldenGhoul, or of a challenge "
            + "such as classic_002"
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

    float Begin(GameDriver driver, Random chance, int stage, Strength wanted)
    {
        GameManager game = driver.Find<GameManager>();
        driver.StepUntil(() => game is { CurrentRoom: not null, onTransition: false }, LongestWaitSeconds);
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.Server.unlockedBlessingItemIds = [.. driver.Content.All<Bless>().Select(one => one.itemID)];
        game.TryChangePlayer(Enum.Parse<PlayerType>(hero), -1);
        Enter(driver, stage);
        TriedRun.Equip(driver, chance);
        return Strengthen(driver, game.ActivePlayer ?? throw new InvalidOperationException("Nobody plays."), wanted);
    }

    void Enter(GameDriver driver, int stage)
    {
        StageManager stages = driver.Find<StageManager>();
        Action begin;
        if (stages.challengeChapterDefinitions.SingleOrDefault(one => one.ChapterId == of) is { } challenge)
            begin = () => StageEntry.Begin(GameModeType.Classic, level: stage, challenge: challenge);
        else if (Enum.TryParse(of, out GameModeType mode))
            begin = () => StageEntry.Begin(mode, level: stage);
        else
        {
            CampaignStageRoute route = Stages
                .Routes(stages.CampaignCatalog)
                .SingleOrDefault(one => $"{one.chapterId} {one.difficulty}" == of && one.stageIndex == stage - 1)
                ?? throw new ArgumentException($"No chapter, mode or challenge \"{of}\" has a stage {stage}.");
            begin = () => StageEntry.Begin(route);
        }
        driver.StepUntil(TriedRun.Enter(driver, begin), LongestWaitSeconds);
    }

    /// <summary>
    /// Gives the hero his strength. Needed before each room, because each part of a challenge makes him anew.
    /// </summary>
    /// <returns>His power then.</returns>
    static float Strengthen(GameDriver driver, Player who, Strength wanted)
    {
        AttributeSystem own = who.AttributeSystem;
        if (own.GetCombatPower() < wanted.Power * 0.9f)
        {
            HealthSystem health = who.HealthSystem;
            float part = health.CurrentHp / (float)Math.Max(1, health.MaxHp);
            Grow(own, wanted);
            driver
                .Find<GameManager>()
                .RefreshRecommendedPowerDamageReduction(who, driver.Find<SaveLoadDataManager>().CurrentStage);
            health.SetCurrentHealth(Math.Max(1, (int)(part * health.MaxHp)), health.CurrentShield, 0);
        }
        return own.GetCombatPower();
    }

    static void Grow(AttributeSystem own, Strength wanted)
    {
        (float attack, float health, float power) = wanted;
        own.RemoveAllModifiersFromSource(typeof(StageTries));
        Add(StatType.Attack, attack - own.GetBaseStat(StatType.Attack), ModifierType.Const, StatModifierLayer.Meta);
        Add(StatType.Hp, health - own.GetBaseStat(StatType.Hp), ModifierType.Const, StatModifierLayer.Meta);
        own.ForceRecalculate();
        // The wanted power also contains other stats, which are replaced by more damage.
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
        Strength wanted = Strength.Parse(strength[Math.Min(stage - from, strength.Length - 1)]);
        int wins = 0;
        float power = 0;
        var falls = new List<string>();
        var bossSeconds = new List<double>();
        var lost = new Dictionary<string, double>();
        for (int attempt = 0; attempt < tries; attempt++)
        {
            // Each try has its own seed. Otherwise one unlucky start would decide them all.
            int ownSeed = (seed * 100 + stage) * 100 + attempt;
            using GameDriver driver = GameDriver.Start("1.Game", seed: ownSeed);
            try
            {
                var chance = new Random(ownSeed);
                power = Begin(driver, chance, stage, wanted);
                var venture = new Venture(driver, chance, looking) { Entered = who => Strengthen(driver, who, wanted) };
                venture.Go();
                foreach ((string by, double bars) in venture.Lost)
                    lost[by] = lost.GetValueOrDefault(by) + bars / tries;
                if (venture.BossSeconds > 0)
                    bossSeconds.Add(Math.Round(venture.BossSeconds));
                if (venture.IsWon)
                    wins++;
                else
                    falls.Add($"{venture}");
            }
            catch (TimeoutException problem)
            {
                _wrong.Add($"stage {stage}, try {attempt}: {problem.Message}");
            }
            _wrong.TakeErrors(driver, $"stage {stage}, try {attempt}");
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
                bossSeconds,
                // What each has cost a try, in whole health bars.
                lost = lost.Where(static one => one.Value >= 0.05)
                    .OrderByDescending(static one => one.Value)
                    .ToDictionary(static one => one.Key, static one => Math.Round(one.Value, 2)),
            }
        );
    }

    readonly record struct Strength(float Attack, float Health, float Power)
    {
        public static Strength Parse(string text)
        {
            float[] parts = [.. text.Split('/').Select(static part => float.Parse(part, CultureInfo.InvariantCulture))];
            return new(parts[0], parts[1], parts[2]);
        }
    }
}
