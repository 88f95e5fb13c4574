using Audio.SFX;
using Engine;

/// <summary>What every hero and enemy has in his file, for one that a test makes itself.</summary>
public static class Bodies
{
    /// <summary>The same for a file, beside the enemy itself.</summary>
    public const string PartsOfFoe = """
        <AttributeSystem/><HealthSystem/><AttackSystem/><ConditionHandler/><CharacterMove/><BoxShape size="0.8 0.8"/><CharacterAudio/>
        <StateMachine><aiStats/></StateMachine><AIBlackboard/>
        <Object name="Sprite"><Sprite/><Animator><machine><states><state name="Still"/></states></machine></Animator></Object>
        """;

    /// <summary>Adds the parts that it lacks, before it is switched on.</summary>
    public static void Complete(SceneObject body)
    {
        Add<AttributeSystem>(body);
        Add<HealthSystem>(body);
        Add<AttackSystem>(body);
        Add<ConditionHandler>(body);
        Add<CharacterMove>(body);
        if (body.Get<BoxShape>() is null)
            body.Add(new BoxShape { size = new(0.8f) });
        Add<CharacterAudio>(body);
        if (body.Get<Player>() is not null)
        {
            Add<PlayerController>(body);
            Add<PlayerBlesses>(body);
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
    }

    static void Add<T>(SceneObject to)
        where T : Component, new()
    {
        if (to.Get<T>() is null)
            to.Add<T>();
    }
}
