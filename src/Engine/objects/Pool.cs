using System.Numerics;

namespace Engine;

/// <summary>
/// Everything spawned in play comes from here and goes back when it is done. Places, switches and fields that the file
/// of a template sets are as written in each new life; the rest a component clears in its Disabled.
/// </summary>
public sealed class Pool
{
    readonly Dictionary<Template, Shelf> _shelves = [];

    /// <summary>Raised for an object that has its place and is about to be switched on.</summary>
    public event Action<SceneObject>? Preparing;

    /// <summary>Below it lie the folders of templates that nobody registered.</summary>
    public SceneObject? Home { get; set; }

    /// <summary>How many objects are in play.</summary>
    public int Outstanding { get; private set; }

    public int Idle => _shelves.Values.Sum(shelf => shelf.Idle.Count);
    public IEnumerable<(Template Template, int Outstanding)> Templates =>
        _shelves.Select(shelf => (shelf.Key, shelf.Value.Outstanding));

    static Pool Running => Game.Current.Pool;

    /// <summary>An active object at that place in the world.</summary>
    public static SceneObject Get(Template template, Vector2 position, float angle = 0) =>
        Running.Take(template, null, position, angle);

    /// <summary>An active object in the middle of the parent, at scale 1.</summary>
    public static SceneObject GetIn(Template template, SceneObject parent) =>
        Running.Take(template, parent, default, 0);

    /// <summary>Ends this life of the object. One that never came from the pool is destroyed.</summary>
    public static void Return(SceneObject? thing) => Running.TakeBack(thing);

    public bool Has(Template template) => _shelves.ContainsKey(template);

    /// <summary>
    /// Idle objects of the template lie in a folder of their own below the given one, which must outlive all scenes.
    /// </summary>
    public void Register(Template template, SceneObject? below = null)
    {
        if (!Has(template))
            _shelves[template] = new Shelf(new SceneObject(template.Name + "_Pool", below ?? Home));
    }

    /// <summary>Makes that many idle objects ahead, so that the first ones in play cost nothing.</summary>
    public void Warm(Template template, int count, SceneObject? below = null)
    {
        Register(template, below);
        Shelf shelf = _shelves[template];
        while (shelf.Idle.Count < count)
        {
            PoolKeyHolder holder = Make(template, shelf);
            holder.IsIdle = true;
            holder.Object.SetParent(shelf.Folder);
            shelf.Idle.Enqueue(holder);
        }
    }

    /// <summary>Everything from the pool on that object and below it.</summary>
    public void ReturnAllIn(SceneObject root)
    {
        List<PoolKeyHolder> all = [];
        root.GetAllInChildren(all, alsoInactive: true);
        foreach (PoolKeyHolder one in all)
            if (one is { IsAlive: true, IsIdle: false })
                TakeBack(one.Object);
    }

    /// <summary>
    /// Forgets all templates. What is in play where the pool put it ends too; what lies elsewhere lives on.
    /// </summary>
    public void Clear()
    {
        foreach (Shelf shelf in _shelves.Values)
            shelf.Folder.Destroy();
        _shelves.Clear();
    }

    SceneObject Take(Template template, SceneObject? parent, Vector2 position, float angle)
    {
        Register(template);
        Shelf shelf = _shelves[template];
        PoolKeyHolder holder = shelf.TakeIdle() ?? Make(template, shelf);
        SceneObject thing = holder.Object;
        SceneObject target = parent ?? shelf.Folder;
        if (thing.Parent != target)
            thing.SetParent(target);
        if (parent is null)
            (thing.Position, thing.Angle) = (position, angle);
        else
        {
            thing.LocalPosition = default;
            thing.LocalAngle = 0;
            thing.LocalScale = Vector2.One;
        }
        (holder.IsIdle, holder.Shelf) = (false, shelf);
        shelf.Outstanding++;
        Outstanding++;
        Preparing.Tell(thing, "pool", thing);
        thing.IsOn = true;
        return thing;
    }

    void TakeBack(SceneObject? thing)
    {
        if (thing is not { IsAlive: true })
            return;
        if (thing.Get<PoolKeyHolder>() is not { } holder || !Has(holder.PrefabKey))
        {
            thing.Destroy();
            return;
        }
        if (holder.IsIdle)
        {
            // Handing it out twice would make one body of two enemies.
            Log.Warning($"[pool] {thing} was returned although it is in the pool already");
            return;
        }
        Forget(holder);
        holder.IsIdle = true;
        Shelf shelf = _shelves[holder.PrefabKey];
        thing.IsOn = false;
        // One of its parts may have destroyed it in its Disabled.
        if (!thing.IsAlive)
            return;
        if (thing.Parent != shelf.Folder)
            thing.SetParent(shelf.Folder);
        thing.BeginNextLife();
        shelf.Idle.Enqueue(holder);
    }

    /// <summary>Counts an object as no longer in play: returned, or destroyed with its room, for instance.</summary>
    internal void Forget(PoolKeyHolder holder)
    {
        if (holder.IsIdle)
            return;
        // The shelf that it came from: once the pool was cleared, its template has another one.
        holder.Shelf.Outstanding--;
        Outstanding--;
    }

    static PoolKeyHolder Make(Template template, Shelf shelf)
    {
        TemplateCopy copy = template.Make();
        copy.Object.IsOn = false;
        return copy.Object.Add(new PoolKeyHolder(template, copy, shelf));
    }

    internal sealed class Shelf(SceneObject folder)
    {
        public SceneObject Folder => folder;
        public Queue<PoolKeyHolder> Idle { get; } = new();
        public int Outstanding { get; set; }

        /// <summary>
        /// The one that waits longest. Those destroyed meanwhile are dropped, those still cleaning up wait on.
        /// </summary>
        public PoolKeyHolder? TakeIdle()
        {
            for (int left = Idle.Count; left > 0; left--)
            {
                PoolKeyHolder holder = Idle.Dequeue();
                if (!holder.IsAlive)
                    continue;
                if (holder.Object.HasRoutines)
                {
                    Idle.Enqueue(holder);
                    continue;
                }
                if (holder.PrefabKey.IsNewest(holder.Copy))
                {
                    holder.Copy.Restore();
                    return holder;
                }
                holder.Object.Destroy();
            }
            return null;
        }
    }
}
