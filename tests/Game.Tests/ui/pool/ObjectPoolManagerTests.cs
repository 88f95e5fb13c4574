/*
 * Checks how a pool manager files, counts and gives back the things it hands out. The constructor
 * plants three templates in a content folder and registers catalogs that know only the coin and
 * the smoke, before the manager is added, so the third template belongs to no catalog. The tests
 * then read the parent path of what they get and the one-line summary, which shows the counts. The
 * last test uses a running game instead, because it needs an enemy with an animator.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ObjectPoolManagerTests : IDisposable
{
    readonly PlantedContent _folder = new();
    readonly Game _game = new(log: new TestLog());
    readonly ObjectPoolManager _pool;
    readonly Template _coin,
        _smoke,
        _unknown;

    public ObjectPoolManagerTests()
    {
        Content content = _folder
            .With("a/coin.xml", "<Object/>")
            .With("a/smoke.xml", "<Object/>")
            .With("a/unknown.xml", "<Object/>")
            .Read(new TemplateFormat());
        _coin = content.Get<Template>("coin");
        _smoke = content.Get<Template>("smoke");
        _unknown = content.Get<Template>("unknown");
        _game.Add<IPoolCatalogs>(new Catalogs(_coin, _smoke));
        _pool = new SceneObject("Pool").Add<ObjectPoolManager>();
    }

    public void Dispose()
    {
        _game.Dispose();
        _folder.Dispose();
    }

    [Fact]
    public void Things_lie_in_the_folder_of_their_catalog()
    {
        SceneObject room = new("Room");
        SceneObject?[] things =
        [
            _pool.Get(_coin, Vector2.One),
            _pool.Get<Smoke>(7, Vector2.One, category: EffectCategory.Player),
            _pool.Get(_unknown, Vector2.One),
            _pool.Get(_smoke, room),
        ];
        Assert.Equal(
            ["Pool/Items/coin_Pool", "Pool/Effects/smoke_Pool", "Pool/unknown_Pool", "Room"],
            things.Select(thing => $"{thing?.Parent}")
        );
        // The catalogs find data only for id 7, so id 8 gives null, and so does a missing
        // template.
        Assert.Null(_pool.Get<Smoke>(8, Vector2.One));
        Assert.Null(_pool.Get(null, room));
        // Four of the six calls gave a thing, and the two that gave null aren't counted. The smoke
        // was taken twice under one key, which makes three keys.
        Assert.Equal("[pool] outstanding=4 queued=0 keys=3 topOutstanding=smoke(2)", _pool.PoolDiagnosticsSummary());
    }

    [Fact]
    public void A_room_gives_all_of_its_things_back()
    {
        SceneObject room = new("Room"),
            own = new("Own", room);
        SceneObject?[] taken = [_pool.Get(_coin, room), _pool.Get(_smoke, own)];
        // A thing below a child that is switched off has to be found, too.
        own.IsOn = false;
        _pool.ReturnAllIn(room);
        // Only the child made by the test is left in the room, and it is still alive.
        Assert.Equal((0, 1, true), (_pool.OutstandingTotal, room.Children.Count, own.IsAlive));

        _pool.ClearAll();
        Assert.Equal(
            (false, "[pool] outstanding=0 queued=0 keys=0"),
            (_pool.IsInitialized, _pool.PoolDiagnosticsSummary())
        );
        // Clearing also destroys what had already been given back. The next request starts the
        // pool anew.
        Assert.All(taken, thing => Assert.False(thing?.IsAlive));
        Assert.Equal("Pool/Items/coin_Pool", $"{_pool.Get(_coin, Vector2.One)?.Parent}");
    }

    /// <summary>Through this listener a body stands idle before it is seen in its next life.</summary>
    [Fact]
    public void A_second_manager_leaves_the_first_its_listener()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.Manager<ObjectPoolManager>();
        new SceneObject("Second").Add<ObjectPoolManager>();
        Template skeleton = driver.Content.Get<Template>("skeleton");
        SceneObject body = Pool.Get(skeleton, default);
        string? unseen = null;
        body.Get<Enemy>().Animator.Entered += state => unseen ??= body.IsOn ? "" : state.name;
        Pool.Return(body);
        // The body is taken again before the second value is read. The listener keeps only the
        // first state entered since it was added, and notes an empty text if the body was already
        // on by then.
        Assert.Equal((body, "Idle"), (Pool.Get(skeleton, default), unseen));
    }

    sealed class Smoke(Template template) : IPoolableData
    {
        public int PoolID => 7;
        public Template? PoolPrefab => template;
    }

    sealed class Catalogs(Template item, Template effect) : IPoolCatalogs
    {
        public IEnumerable<Template> Items => [item];
        public IEnumerable<Template> Effects => [effect];
        public IEnumerable<Template> Characters => [];

        /// <summary>
        /// The category plays no part here, and a type other than Smoke gives null even for id 7.
        /// </summary>
        public T? Find<T>(int id, EffectCategory? category)
            where T : class, IPoolableData => id == 7 ? new Smoke(effect) as T : null;
    }
}
