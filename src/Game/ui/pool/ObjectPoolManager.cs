using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine;

/// <summary>
/// The game's access to the engine's pool. It finds templates by their numbers in a catalog, and keeps unused items,
/// effects and characters under a parent each.
/// </summary>
public sealed class ObjectPoolManager : Singleton<ObjectPoolManager>
{
    public SceneObject? itemParent,
        effectParent,
        characterParent;

    public bool IsInitialized { get; set; }
    public int OutstandingTotal => Game.Pool.Outstanding;

    public void Initialize()
    {
        if (IsInitialized)
            return;
        EnsureParents();
        if (Game.Find<IPoolCatalogs>() is { } catalogs)
        {
            foreach (Template item in catalogs.Items)
                Game.Pool.Register(item, itemParent);
            foreach (Template effect in catalogs.Effects)
                Game.Pool.Register(effect, effectParent);
            foreach (Template character in catalogs.Characters)
                Game.Pool.Register(character, characterParent);
        }
        IsInitialized = true;
    }

    public void EnsureParents()
    {
        itemParent ??= new SceneObject("Items", Object);
        effectParent ??= new SceneObject("Effects", Object);
        characterParent ??= new SceneObject("Characters", Object);
    }

    public void EnsureInitFast() => Initialize();

    /// <summary>Active at that place in the world; null without a template.</summary>
    [return: NotNullIfNotNull(nameof(template))]
    public SceneObject? Get(Template? template, Vector2 position, float rotation = 0)
    {
        EnsureInitFast();
        return template is null ? null : Pool.Get(template, position, rotation);
    }

    /// <summary>Active in the middle of the parent, at scale 1; null without a template.</summary>
    [return: NotNullIfNotNull(nameof(template))]
    public SceneObject? Get(Template? template, SceneObject parent)
    {
        EnsureInitFast();
        if (template is null)
            return null;
        Game.Pool.Register(template, effectParent);
        return Pool.GetIn(template, parent);
    }

    /// <summary>By the number in its catalog; null when there is none, or no template for it.</summary>
    public SceneObject? Get<T>(int id, Vector2 position, float rotation = 0, EffectCategory? category = null)
        where T : class, IPoolableData => Get(Find<T>(id, category), position, rotation);

    public SceneObject? Get<T>(int id, SceneObject parent, EffectCategory? category = null)
        where T : class, IPoolableData => Get(Find<T>(id, category), parent);

    /// <summary>To be called once for each Get. An object that isn't from the pool is destroyed.</summary>
    public void Return(SceneObject? thing)
    {
        EnsureInitFast();
        Pool.Return(thing);
    }

    public void ReturnAllIn(SceneObject root) => Game.Pool.ReturnAllIn(root);

    public void ClearAll()
    {
        Game.Pool.Clear();
        IsInitialized = false;
    }

    /// <param name="topN">Changes nothing: only the template with the most objects in use is named.</param>
    public string PoolDiagnosticsSummary(int topN = 1)
    {
        (Template Template, int Outstanding)[] all = [.. Game.Pool.Templates];
        string summary = $"[pool] outstanding={OutstandingTotal} queued={Game.Pool.Idle} keys={all.Length}";
        (Template? template, int outstanding) = all.DefaultIfEmpty().MaxBy(one => one.Outstanding);
        return outstanding > 0 ? $"{summary} topOutstanding={template}({outstanding})" : summary;
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Game.Pool.Home = Object;
        Game.Pool.Preparing += Prepare;
        EnsureParents();
    }

    protected override void Destroyed()
    {
        // A second manager, which was destroyed at once, must not end the first one's work.
        if (Game.Pool.Home == Object)
        {
            Game.Pool.Preparing -= Prepare;
            Game.Pool.Home = null;
        }
        base.Destroyed();
    }

    /// <summary>Returns all that was in play in the scene.</summary>
    protected override void SceneLeft() => ReturnAllIn(Object);

    static Template? Find<T>(int id, EffectCategory? category)
        where T : class, IPoolableData => Game.Find<IPoolCatalogs>()?.Find<T>(id, category)?.PoolPrefab;

    /// <summary>
    /// Resets a character's pose before it is switched on, or it would be seen for a moment as it died.
    /// </summary>
    static void Prepare(SceneObject thing) => thing.Get<Character>()?.ResetAnimatorToIdle(true);
}
