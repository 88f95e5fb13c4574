using Engine;
using Xunit;

/// <summary>A real hero on a floor of three rows: at the left end of the middle one, looking right.</summary>
static class Heroes
{
    /// <summary>How much health a target has, unless a test gives it another one.</summary>
    public const int TargetHealth = 10_000;

    const int Row = 1;

    public static string TemplateOf(PlayerType type) => type.ToString().ToLowerInvariant();

    public static T PutHero<T>(this GameDriver ground, string template, int level = 0)
        where T : Player
    {
        T hero = ground.Put<T>(template, 0, Row);
        ground.BeginAnew(hero, level);
        return hero;
    }

    /// <summary>A warrior whom nothing can hurt, for tests of what his foes do.</summary>
    public static Player PutImmortalHero(this GameDriver ground, int x, int y)
    {
        Player hero = ground.Put<Player>("warrior", x, y);
        hero.HealthSystem.SetCheatImmortal(true);
        return hero;
    }

    /// <summary>Puts the hero back to the left end, with that breakthrough.</summary>
    /// <param name="goesOn">As in a run of several stages, where the same hero begins the next one.</param>
    public static void BeginAnew(this GameDriver ground, Player hero, int level, bool goesOn = false)
    {
        ground.Reach(hero.playerType, level);
        hero.GridClear();
        hero.PlayerInitializeFromRuntime(ground[0, Row], goesOn);
        hero.Direction = Direction.Right;
        // Attacks are not ready in the very step in which they are registered.
        ground.Run(0.05f);
    }

    /// <summary>From then on heroes of that kind have that breakthrough.</summary>
    public static void Reach(this GameDriver ground, PlayerType type, int level)
    {
        List<CharacterProgressSave> known = ground.Find<SaveLoadDataManager>().Server.characterProgress;
        known.RemoveAll(progress => progress.type == type);
        known.Add(new() { type = type, breakthroughLevel = level });
    }

    public static void StrikeWithoutCriticals(this Player hero) =>
        hero.AttributeSystem.SetBaseStat(StatType.CriticalRate, -100);

    /// <summary>A skeleton that only takes hits.</summary>
    public static Enemy PutTarget(
        this GameDriver ground,
        int x,
        int y = Row,
        int health = TargetHealth,
        int size = 1
    ) => ground.Put<Enemy>("ghoul", x, y, foe =>
        {
            foe.data = new CharacterData
            {
                maxHp = health,
                attackDamage = 1,
                stepSeconds = 0.4f,
                gridSize = new(size, size),
            };
            foe.aiMachine.initialState = null;
        });

    /// <summary>A room with foes in it: some heroes gather strength while they fight.</summary>
    public static void BeginFight(this GameDriver ground, params Enemy[] foes)
    {
        RoomController room = ground.Manager<GameManager>().CurrentRoom ?? ground.EnterRoom();
        foreach (Enemy foe in foes)
            room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
    }

    /// <summary>One normal blow, to its end.</summary>
    public static void Strike(this GameDriver ground, Player hero)
    {
        Assert.True(hero.PerformAttackAction(hero.normalAttack));
        ground.StepUntil(() => hero.CurrentState == CharacterState.Idle, maxSeconds: 1);
    }

    public static void Finish(this Player hero, End how)
    {
        if (how == End.Death)
            hero.ForceKill();
        else if (how == End.NextRun)
            hero.ResetRunStartPassiveState();
        else
            hero.Object.IsOn = false;
    }

    /// <summary>How much health the foe loses meanwhile.</summary>
    public static int LossDuring(this Enemy foe, Action during)
    {
        int before = foe.CurrentHp;
        during();
        return before - foe.CurrentHp;
    }

    public static GridFeature PutThing(this GameDriver ground, int x, BreakType kind, int durability = 1) =>
        ground.Put(new GridFeature { breakType = kind, maxDurability = durability }, x, Row);

    /// <summary>Lets a full charge of that level go, and plays so long.</summary>
    public static void Release(this GameDriver ground, Player hero, int level = 1, float seconds = 2)
    {
        hero.StartCasting();
        hero.PerformSkillActionFromCasting(hero.GetChargeAttack(level), chargeSkillLevel: level);
        ground.Run(seconds);
    }
}

/// <summary>What can end the life of a hero.</summary>
public enum End
{
    Death,
    NextRun,
    SwitchedOff,
}
