using Audio.SFX;
using Engine;

/// <summary>The parts that the file of every hero and enemy has, for those that a test makes itself.</summary>
public static class Bodies
{
    static readonly (string Name, Action<SceneObject> AddTo)[] _parts =
    [
        Part<AttributeSystem>(),
        Part<HealthSystem>(),
        Part<AttackSystem>(),
        Part<ConditionHandler>(),
        Part<CharacterMove>(),
        Part<CharacterAudio>(),
    ];

    /// <summary>The same parts as XML, for a test that writes the file of a foe.</summary>
    public static string PartsOfFoe =>
        string.Concat(_parts.Select(static part => $"<{part.Name}/>"))
        + """
            <BoxShape size="0.8 0.8"/><StateMachine><aiStats/></StateMachine><AIBlackboard/>
            <Object name="Sprite"><Sprite/>
              <Animator><machine><states><state name="Still"/></states></machine></Animator></Object>
            """;

    /// <summary>Adds the parts that the body lacks. It must still be switched off.</summary>
    public static void Complete(SceneObject body)
    {
        foreach ((_, Action<SceneObject> addTo) in _parts)
            addTo(body);
        if (body.Get<BoxShape>() is null)
            body.Add(new BoxShape { size = new(0.8f) });
        if (body.Get<Player>() is not null)
        {
            Add<PlayerController>(body);
            Add<PlayerBlesses>(body);
            if (body.Get<DyingMoment>() is null)
                body.Add(
                    new DyingMoment
                    {
                        seconds = 0,
                        slowness = 1,
                        zoom = 1,
                        zoomBackSeconds = 0,
                    }
                );
        }
        if (body.Get<Enemy>() is not null)
        {
            Add<AIBlackboard>(body);
            if (body.Get<StateMachine>() is null)
                body.Add(new StateMachine { aiStats = new() });
        }
        SceneObject seen = body.Find("Sprite") ?? new SceneObject("Sprite", body);
        Add<Sprite>(seen);
        if (seen.Get<Animator>() is null)
            seen.Add(new Animator { machine = new() { states = [new() { name = "Still" }] } });
        // After the picture, so that whoever looks for that doesn't find one of the bar's.
        if (body.Get<Player>() is { chargeBar: null } hero)
            hero.chargeBar = GameDriver
                .SharedContent.Get<Template>("charge-bar")
                .Copy(body, default)
                .Need<ChargeBarController>();
    }

    static (string, Action<SceneObject>) Part<T>()
        where T : Component, new() => (typeof(T).Name, Add<T>);

    static void Add<T>(SceneObject to)
        where T : Component, new()
    {
        if (to.Get<T>() is null)
            to.Add<T>();
    }
}
