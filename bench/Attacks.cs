using System.Numerics;
using BenchmarkDotNet.Attributes;
using Engine;

/// <summary>What 200 attacks in a room with 40 enemies cost for one picture, which is two steps.</summary>
public class Attacks
{
    const int Width = 9,
        Height = 13,
        Foes = 40,
        Count = 200,
        StepsInPicture = 2,
        WarmUpSteps = 240;

    readonly AttackData _zone = new()
    {
        damageRate = 0,
        colliderData = new()
        {
            colliderShape = ColliderShapeType.Circle,
            colliderRange = 0.8f,
            colliderType = AttackColliderType.Sanctuary,
            colliderDuration = 1e9f,
        },
    };
    readonly AttackData _blow = new()
    {
        damageRate = 0,
        colliderData = new() { colliderRange = 0.8f },
    };
    Game _game = null!; // Made anew by each set-up.
    AttackData _arrow = null!;
    AttackSystem _attacks = null!;
    TargetingResult _everywhere = null!;
    int _next;

    [GlobalSetup(Target = nameof(Zones))]
    public void SetUpZones()
    {
        MakeRoom(isWhole: true);
        _attacks.GenerateAttack(_zone, targetingResult: _everywhere);
        for (int i = 0; i < WarmUpSteps; i++)
            _game.Step();
        if (_game.Pool.Outstanding != Count)
            throw new InvalidOperationException($"{_game.Pool.Outstanding} attacks are at work.");
    }

    [GlobalSetup(Target = nameof(Blows))]
    public void SetUpBlows()
    {
        MakeRoom(isWhole: true);
        for (int i = 0; i < WarmUpSteps; i++)
            Blows();
        if (_game.Pool.Outstanding < Count * 0.9f)
            throw new InvalidOperationException($"{_game.Pool.Outstanding} attacks are at work.");
    }

    [GlobalSetup(Target = nameof(Arrows))]
    public void SetUpArrows()
    {
        MakeRoom(isWhole: false);
        _arrow = new()
        {
            damageRate = 0,
            behaviorModule = new ProjectileBehaviorModule(),
            behaviorDuration = Count / 2f / Clock.StepsPerSecond,
            behaviorSpeed = 6,
            visualData = Game.Of<Content>().Get<AttackData>("arrow").visualData,
        };
        _attacks.RegisterAttack(AttackType.Action, _arrow);
        for (int i = 0; i < WarmUpSteps; i++)
            Arrows();
        if (_game.Pool.Outstanding < Count * 0.9f)
            throw new InvalidOperationException($"{_game.Pool.Outstanding} arrows fly.");
    }

    [GlobalSetup(Target = nameof(Calm))]
    public void SetUpCalm() => MakeRoom(isWhole: true);

    [GlobalCleanup]
    public void CleanUp() => _game.Dispose();

    [Benchmark(Description = "200 attacks in flight, a picture")]
    public void Zones()
    {
        for (int i = 0; i < StepsInPicture; i++)
            _game.Step();
    }

    /// <summary>
    /// The arrows fly between the rows of enemies. In each step two of them set out and two end, so there are always
    /// 200.
    /// </summary>
    [Benchmark(Description = "200 arrows that come and go, a picture")]
    public void Arrows()
    {
        for (int i = 0; i < StepsInPicture; i++)
        {
            for (int shot = 0; shot < 2; shot++)
            {
                var place = new Vector3(_next % 8 / 2f, _next % 5 * 2 + 1, 0);
                _next++;
                _attacks.CreateModuleExecutor(_arrow, null, null, place + Vector3.UnitX, place);
            }
            _game.Step();
        }
    }

    [Benchmark(Description = "the same room without attacks")]
    public void Calm() => Zones();

    /// <summary>Each blow lives for 0.1 s, so 17 begin in each step.</summary>
    [Benchmark(Description = "2,000 short blows a second, a picture")]
    public void Blows()
    {
        for (int i = 0; i < StepsInPicture; i++)
        {
            for (int blow = 0; blow < 17; blow++)
            {
                Vector3 place = _everywhere.Positions![_next % Count]; // This result was made of places.
                _next++;
                _attacks.GenerateAttackTrigger(_blow, place, default, spawnVisual: false);
            }
            _game.Step();
        }
    }

    /// <param name="isWhole">
    /// True gives each row a floor, which attacks need to hit anything. False leaves out every other row, so that no
    /// enemy steps into the way of the arrows that fly there.
    /// </param>
    void MakeRoom(bool isWhole)
    {
        _game = new Game();
        _game.Add<IChance>(new SeededChance(1));
        var cells = new GridRepository();
        _game.Add(cells);
        cells.Initialize(new Grid?[Width, Height]);
        string folder = ContentFolder.Find(),
            baked = PictureBook.FindFolder();
        Content content = GameStart.ReadContent(
            folder,
            PictureBook.Load(baked, Path.Combine(folder, "art", "clips")),
            SoundBook.Load(baked)
        );
        _game.Add(content);
        _game.Add(new Texts(content));
        SleepingManagers.Add();
        _game.Add(new SoundMixer(isSilent: true));
        _game.Add(new KeyValueStore(new ForgetfulFiles()));
        // The sound manager has to be awake: enemies are heard as they walk.
        new SceneObject("Sounds").Add(
            new SoundManager
            {
                soundDatabase = new(),
                bgmCatalog = new(),
                logMissingEvents = false,
            }
        );
        for (int i = 0; i < Width * Height; i++)
            if (isWhole || i / Width % 2 == 0)
                new SceneObject("Floor").Add(new Floor()).Initialize(At(i % Width, i / Width));
        // The first one attacks all others.
        _attacks = Put(0).AttackSystem;
        _attacks.ChangeFaction(Faction.Player);
        _attacks.RegisterAttack(AttackType.Action, _zone);
        _attacks.RegisterAttack(AttackType.Action, _blow);
        for (int i = 1; i <= Foes; i++)
            Put(i);
        _everywhere = new([.. Enumerable.Range(0, Count).Select(i => new Vector3(i % 18 / 2f, i / 18, 0))]);

        Enemy Put(int number)
        {
            Enemy enemy = content.Get<Template>("ghoul").Copy().Need<Enemy>();
            enemy.Initialize(At(number % Width, number / Width * 2));
            return enemy;
        }

        Grid At(int x, int y) => cells.GetGridAt(x, y) ?? throw new InvalidOperationException("The room is too small.");
    }
}
