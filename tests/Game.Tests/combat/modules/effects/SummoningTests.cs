/*
 * Checks how enemies and things are called into a room, at once or after a delay. The constructor
 * plants a ghoul and a pot as templates and enters a room, which then keeps the list of those who
 * came. Summon runs the module with the Digger as caster, while the totem test builds its own
 * context. What came is read from the room, from the cells and from the number of pooled objects
 * in use, so an extra pooled object would upset the counts.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>An enemy at (2, 3) calls others into its room; the hero is at (2, 2).</summary>
public sealed class SummoningTests : IDisposable
{
    /// <summary>
    /// The enemy of the duel is made a Digger, which the cast in Caster relies on.
    /// </summary>
    readonly Duel _duel = new(new Digger { data = Fighters.Body() });
    readonly PlantedContent _folder = new(typeof(Enemy).Assembly);
    readonly Template _ghoul,
        _pot;
    readonly RoomController _room;

    public SummoningTests()
    {
        Content content = _folder
            .With("a/ghoul.xml", $"""<Object>{Bodies.PartsOfFoe}<Enemy><data maxHp="100"/></Enemy></Object>""")
            .With("a/pot.xml", "<Object><GridFeature/><BoxShape/></Object>")
            .Read(new TemplateFormat());
        (_ghoul, _pot) = (content.Get<Template>("ghoul"), content.Get<Template>("pot"));
        _room = _duel.Ground.EnterRoom();
    }

    Digger Caster => (Digger)_duel.Enemy;

    public void Dispose()
    {
        _duel.Dispose();
        _folder.Dispose();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_is_called_belongs_to_the_room_and_stands_still_at_first(bool counts)
    {
        Caster.CountTowardsClear = counts;
        Summon(new() { summonObject = _ghoul });
        Enemy ghoul = Assert.Single(_room.SpawnedEnemies);
        // The newcomer takes over from its caller whether it counts towards clearing the room. One
        // that does not count leaves the room without living enemies.
        Assert.Equal(
            (_duel.Ground[4, 4], true, counts, counts),
            (ghoul.ThisGrid, ghoul.isSummonedEnemy, ghoul.CountTowardsClear, _room.HasLivingEnemies)
        );
        Assert.Equal([ghoul], Caster.Called);
        _duel.Ground.Run(0.95f);
        // It may not act after 0.95 s but may after 1.05 s, so it waits for about a second.
        Assert.False(ghoul.aiMachine.CanProcessAIFrame());
        _duel.Ground.Run(0.1f);
        Assert.True(ghoul.aiMachine.CanProcessAIFrame());
    }

    // The hero stands at (2, 2). In the corner only (3, 3) has a floor.
    [Theory]
    [InlineData(4, 0, 4, 1)]
    [InlineData(4, 1, 3, 1)]
    [InlineData(2, 0, 2, 0)]
    public void A_thing_is_laid_on_a_free_cell_if_there_is_one(int at, int range, int lies, int things)
    {
        // With a range, the floor is taken from the aimed cell and two neighbours, which leaves
        // (3, 3) as the way out. Without a range just the aimed cell counts: (4, 4) is free, but
        // (2, 2) belongs to the hero and nothing is laid.
        if (range > 0)
            foreach (Grid cell in new[] { _duel.Ground[3, 4], _duel.Ground[4, 3], _duel.Ground[4, 4] })
                cell.GridTile = null;
        Summon(
            new()
            {
                summonObject = _pot,
                range = range,
                isGridEntity = true,
            },
            at
        );
        Assert.Equal(
            (things == 1, things, false),
            (_duel.Ground[lies, lies].GridEntity is GridFeature, Game.Current.Pool.Outstanding, _room.HasLivingEnemies)
        );
    }

    [Theory]
    [InlineData("", 1)]
    [InlineData("falls", 0)]
    [InlineData("leaves", 0)]
    [InlineData("has enough", 0)]
    public void A_call_that_takes_its_time_ends_with_the_caller(string caster, int comes)
    {
        Summon(
            new()
            {
                summonObject = _ghoul,
                spawnDelaySeconds = 0.5f,
                playSummonEffect = true,
                summonEffectPrefab = _duel.Area,
            }
        );
        // The one object in use is the effect that announces the ghoul.
        Assert.Equal((1, 0), (Game.Current.Pool.Outstanding, _room.SpawnedEnemies.Count));
        if (caster == "falls")
            Caster.Fall();
        if (caster == "leaves")
            Caster.Object.IsOn = false;
        // Changed after the call has begun, so the caller has to be asked again when the delay is
        // over.
        Caster.HasEnough = caster == "has enough";
        _duel.Ground.Run(0.6f);
        // The announcing effect is still in use, so a ghoul that comes makes two.
        Assert.Equal((1 + comes, comes), (Game.Current.Pool.Outstanding, _room.SpawnedEnemies.Count));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_was_announced_rises_there_unless_somebody_has_stepped_on_the_cell(bool isTaken)
    {
        // A fixed seed makes the cell picked within the range the same on each run. It has to be
        // there before the call.
        _duel.Ground.Game.Add<IChance>(new SeededChance(1));
        Summon(
            new()
            {
                summonObject = _ghoul,
                range = 4,
                spawnDelaySeconds = 0.5f,
                playSummonEffect = true,
                summonEffectPrefab = _duel.Area,
            }
        );
        // The announcing effect lies on the chosen cell, so its position tells where the ghoul
        // should rise.
        Vector2 announced = _duel.Ground.Find<AttackCollider>().Object.Position;
        if (isTaken)
            _duel.AddEnemy((int)announced.X, (int)announced.Y);
        _duel.Ground.Run(0.6f);
        // If the cell was taken in the meantime the ghoul still comes, but somewhere else.
        Assert.Equal(!isTaken, Assert.Single(_room.SpawnedEnemies).Object.Position == announced);
    }

    [Theory]
    [InlineData(1, 4, false, 1)]
    [InlineData(1, 2, false, 0)]
    [InlineData(0, 4, false, 0)]
    [InlineData(1, 4, true, 0)]
    public void A_totem_calls_another_kind_that_comes_after_its_end(int uses, int at, bool isRoomLeft, int comes)
    {
        var totem = (Totem)
            _duel.AddEnemy(
                0,
                0,
                new Totem
                {
                    data = Fighters.Body(),
                    enemyType = EnemyType.MonsterTotem,
                    Uses = uses,
                }
            );
        EnemyData ghoul = Kind(EnemyType.Ghoul);
        // Both kinds could be picked by their data, so getting the ghoul shows that a totem does
        // not call its own kind.
        _duel.Ground.Manager<DataManager>().EnemyDB = new([Kind(EnemyType.MonsterTotem), ghoul]);
        new MonsterTotemSummonEffectModule().Execute(
            new() { CasterObject = totem.Object, effectPosition = new(at, at, 0) }
        );
        // One who is still to come already counts as living, so the room is not cleared in
        // between. This holds even when the cell turns out to be taken and nobody comes.
        Assert.Equal(uses > 0, _room.HasLivingEnemies);
        // The end of the totem does not stop its call, unlike that of the Digger, but leaving the
        // room does.
        totem.Object.IsOn = false;
        if (isRoomLeft)
            _room.Object.IsOn = false;
        _duel.Ground.Run(0.65f);
        Assert.Equal(
            Enumerable.Repeat<(EnemyData?, bool)>((ghoul, true), comes),
            _room.SpawnedEnemies.Select(enemy => (enemy.enemyData, enemy.isSummonedEnemy))
        );
        Assert.Equal((comes > 0, comes), (_room.HasLivingEnemies, Game.Current.Pool.Outstanding));

        // Both kinds share one prefab, so they are told apart by their data.
        EnemyData Kind(EnemyType kind) =>
            new()
            {
                enemyType = kind,
                prefab = _ghoul,
                displayName = new() { ko = "", en = "" },
                spawnableChapters = StageTypeWithFlag.Prison,
            };
    }

    /// <summary>
    /// One number serves for both x and y, so the default aims at (4, 4).
    /// </summary>
    void Summon(SummonEffectModule module, int at = 4) =>
        module.Execute(new() { CasterObject = Caster.Object, effectPosition = new(at, at, 0) });

    sealed class Totem : Enemy, ITotem
    {
        public int Uses { get; set; }

        /// <summary>
        /// Compares before it counts down: with 1 use the first call succeeds and the next one
        /// fails.
        /// </summary>
        public bool TryConsumeSummonUse() => Uses-- > 0;
    }

    sealed class Digger : Enemy, ISummoner
    {
        public bool HasEnough { get; set; }
        public List<Enemy> Called { get; } = [];

        /// <summary>The digger is dead, but its body still lies there.</summary>
        public void Fall() => IsDie = true;

        public bool CanSummonMore() => !HasEnough;

        public void RegisterSummon(Enemy summoned) => Called.Add(summoned);
    }
}
