using Engine;
using Xunit;

/// <summary>A real hero on a floor of three rows: at the left end of the middle one, looking right.</summary>
static class Heroes
{
    const int Row = 1;

    public static T PutHero<T>(this GameDriver ground, string template, int level = 0)
        where T : Player
    {
        T hero = ground.Put<T>(template, 0, Row);
        ground.BeginAnew(hero, level);
        return hero;
    }

    /// <summary>With that breakthrough.</summary>
    public static void BeginAnew(this GameDriver ground, Player hero, int level)
    {
        List<CharacterProgressSave> known = ground.Find<SaveLoadDataManager>().Server.characterProgress;
        known.RemoveAll(progress => progress.type == hero.playerType);
        known.Add(new() { type = hero.playerType, breakthroughLevel = level });
        hero.GridClear();
        hero.PlayerInitializeFromRuntime(ground[0, Row], false);
        hero.Direction = Direction.Right;
        // Attacks are not ready in the very step in which they are registered.
        ground.Run(0.05f);
    }

    /// <summary>A skeleton that only takes hits.</summary>
    public static Enemy PutTarget(this GameDriver ground, int x, int y = Row, int health = 10000, int size = 1) =>
        ground.Put<Enemy>("panic", x, y, foe =>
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

    /// <summary>What somebody loses meanwhile.</summary>
    public static int LostBy(this GameDriver ground, Enemy foe, Action during)
    {
        int before = foe.CurrentHp;
        during();
        return before - foe.CurrentHp;
    }

    public static GridFeature PutThing(this GameDriver ground, int x, BreakType kind, int durability = 1) =>
        ground.Put(new GridFeature { breakType = kind, maxDurability = durability }, x, Row);

    /// <summary>As a full charge of that level does, up to the end of its attack.</summary>
    public static void Release(this GameDriver ground, Player hero, int level = 1, float seconds = 2)
    {
        hero.StartCasting();
        hero.PerformSkillActionFromCasting(hero.GetChargeAttack(level), chargeSkillLevel: level);
        ground.Run(seconds);
    }
}

/// <summary>How it can be over for a hero.</summary>
public enum End
{
    Death,
    NextRun,
    SwitchedOff,
}
