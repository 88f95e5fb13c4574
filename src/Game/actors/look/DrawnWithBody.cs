using Engine;

/// <summary>
/// Draws what shows a condition right over its carrier, and not over everybody who stands before him. The orders of its
/// parts count from his.
/// </summary>
public sealed class DrawnWithBody : Component
{
    readonly List<(Drawn Part, int Order)> _parts = [];

    protected override void Created()
    {
        List<Drawn> parts = [];
        Object.GetAllInChildren(parts, alsoInactive: true);
        foreach (Drawn part in parts)
            _parts.Add((part, part.order));
    }

    protected override void LateUpdate()
    {
        if (Object.GetInParents<Character>() is { } carrier)
            foreach ((Drawn part, int order) in _parts)
                part.order = carrier.Renderer.order + order;
    }
}
