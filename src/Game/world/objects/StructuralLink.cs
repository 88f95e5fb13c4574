using Engine;

public interface IStructuralLink
{
    SceneObject Object { get; }
    void OnLinkedObjectDestroyed(IStructuralLink destroyedLink);
}

/// <summary>Makes a feature fall together with its neighbours.</summary>
public sealed class StructuralLink : Component, IStructuralLink
{
    public ReactionType reactionType = ReactionType.None;

    readonly List<IStructuralLink> _links = [];
    GridFeature? _myEntity;

    protected override void Created() => _myEntity = Object.Get<GridFeature>();

    protected override void Destroyed()
    {
        if (GridFeature.IsTornDown)
            return;
        foreach (IStructuralLink link in _links.ToArray())
            link.OnLinkedObjectDestroyed(this);
    }

    /// <summary>Once the whole room stands. Each side finds its own neighbours.</summary>
    public void FindAndRegisterLinks()
    {
        if (_myEntity is null)
            return;
        foreach (Vector2Int side in Grid.Sides)
            if (
                GridRepository
                    .Instance.GetGridAt(_myEntity.GridPosition + side)
                    ?.GridEntity?.Object.Get<IStructuralLink>()
                    is { } link
                && link != this
                && !_links.Contains(link)
            )
                _links.Add(link);
    }

    public void OnLinkedObjectDestroyed(IStructuralLink destroyedLink)
    {
        if (GridFeature.IsTornDown)
            return;
        _links.Remove(destroyedLink);
        // Together with its room it goes without breaking, or every room that ends would pay for its walls.
        if (!Object.IsActive)
            return;
        if (
            reactionType == ReactionType.ChainReaction
            || reactionType == ReactionType.BreakOnLastLink && _links.Count == 0
        )
            _myEntity?.BreakObstacle();
    }
}

public enum ReactionType
{
    /// <summary>Falls with the first neighbour.</summary>
    ChainReaction = 0,

    /// <summary>Falls with the last one.</summary>
    BreakOnLastLink = 1,
    None = 2,
}
