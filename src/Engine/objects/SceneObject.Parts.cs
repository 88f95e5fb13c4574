namespace Engine;

/// <summary>Finding and changing its parts.</summary>
public sealed partial class SceneObject
{
    Box? _box;
    int _boxEdition = -1;

    /// <summary>
    /// Changes with each component that comes or goes, so that code can tell whether what it once found here is still
    /// right.
    /// </summary>
    internal int PartsEdition { get; private set; }

    /// <summary>
    /// As <see cref="Get{T}"/> finds it, but remembered: the layout asks all objects for it in each picture.
    /// </summary>
    internal Box? Box
    {
        get
        {
            if (_boxEdition != PartsEdition)
                (_box, _boxEdition) = (Get<Box>(), PartsEdition);
            return _box;
        }
    }

    public T Add<T>()
        where T : Component, new() => Add(new T());

    public T Add<T>(T component)
        where T : Component
    {
        if (!IsAlive)
            throw new InvalidOperationException($"{this} is destroyed and takes no {typeof(T).Name}.");
        component.Attach(this);
        _components.Add(component);
        PartsEdition++;
        if (IsActive)
        {
            component.MakeCreated();
            component.MakeEnabled();
        }
        return component;
    }

    public void Remove(Component component)
    {
        component.MakeDisabled();
        component.MakeDestroyed();
        _components.Remove(component);
        PartsEdition++;
        component.MakeRemoved();
    }

    /// <summary>The first part of that type, or with that interface, on this object.</summary>
    public T? Get<T>()
        where T : class
    {
        foreach (Component component in _components)
            if (component is T found)
                return found;
        return null;
    }

    /// <summary>A component that the object must have: if it is missing, that is a mistake of ours.</summary>
    public T Need<T>()
        where T : class => Get<T>() ?? throw new InvalidOperationException($"{this} has no {typeof(T).Name}.");

    public T? GetInParents<T>(bool alsoInactive = false)
        where T : class
    {
        for (SceneObject? at = this; at is not null; at = at.Parent)
            if ((alsoInactive || at.IsActive) && at.Get<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>As <see cref="Need"/>, on this object or above it. Inactive ones count.</summary>
    public T NeedInParents<T>()
        where T : class =>
        GetInParents<T>(alsoInactive: true)
        ?? throw new InvalidOperationException($"{this} has no {typeof(T).Name}, and nothing above it has one.");

    /// <summary>On this object or below it, in the order of the tree.</summary>
    public T? GetInChildren<T>(bool alsoInactive = false)
        where T : class
    {
        if (!alsoInactive && !IsActive)
            return null;
        if (Get<T>() is { } own)
            return own;
        foreach (SceneObject child in _children)
            if (child.GetInChildren<T>(alsoInactive) is { } found)
                return found;
        return null;
    }

    /// <summary>As <see cref="Need"/>, on this object or below it. Inactive ones count.</summary>
    public T NeedInChildren<T>()
        where T : class =>
        GetInChildren<T>(alsoInactive: true)
        ?? throw new InvalidOperationException($"{this} has no {typeof(T).Name}, and nothing below it has one.");

    /// <summary>All of them, added to the caller's list.</summary>
    public void GetAllInChildren<T>(List<T> into, bool alsoInactive = false)
        where T : class
    {
        if (!alsoInactive && !IsActive)
            return;
        foreach (Component component in _components)
            if (component is T found)
                into.Add(found);
        foreach (SceneObject child in _children)
            child.GetAllInChildren(into, alsoInactive);
    }

    /// <summary>A child by name, or by a path such as "Body/Hand (L)". Inactive ones count.</summary>
    public SceneObject? Find(string path)
    {
        foreach (SceneObject child in _children)
        {
            if (child.Name == path)
                return child;
            if (
                path.Length > child.Name.Length
                && path[child.Name.Length] == '/'
                && path.StartsWith(child.Name, StringComparison.Ordinal)
                && child.Find(path[(child.Name.Length + 1)..]) is { } found
            )
                return found;
        }
        return null;
    }

    /// <summary>Anywhere below: the children first, then branch by branch.</summary>
    public SceneObject? FindBelow(string name, bool alsoInactive = true) =>
        FindBelow(child => child.Name == name, alsoInactive);

    public SceneObject? FindBelow(Predicate<SceneObject> wanted, bool alsoInactive = true)
    {
        foreach (SceneObject child in _children)
            if ((alsoInactive || child.IsActive) && wanted(child))
                return child;
        foreach (SceneObject child in _children)
            if ((alsoInactive || child.IsActive) && child.FindBelow(wanted, alsoInactive) is { } found)
                return found;
        return null;
    }
}
