using Engine;

public interface IStructuralLink
{
    SceneObject Object { get; }
    void OnLinkedObjectDestroyed(IStructuralLink destroyedLink);
}

/// <summary>Makes a feature fall together with its neighbours. Nothing in this game uses it.</summary>
public sealed class StructuralLink : Component, IStructuralLink
{
    public ReactionType reactionType = ReactionType.None;

    readonly List<IStructuralLink> _links = [];

    GridFeature Feature => field ??= Object.Need<GridFeature>();

    /// <summary>Called once the whole room is built. Each link finds its own neighbours.</summary>
    public void FindAndRegisterLinks()
    {
        foreach (Vector2Int side in Grid.Sides)
        {
            Grid? beside = GridRepository.Instance.GetGridAt(Feature.GridPosition + side);
            // If this is asked again after a push, the feature itself may stand beside its first place.
            if (beside?.GridEntity?.Object.Get<IStructuralLink>() is { } link && link != this && !_links.Contains(link))
                _links.Add(link);
        }
    }

    public void OnLinkedObjectDestroyed(IStructuralLink destroyedLink)
    {
        if (GridFeature.IsTornDown)
            return;
        _links.Remove(destroyedLink);
        // The whole room is being removed. Breaking things then would give the player rewards for them.
        if (!Object.IsActive)
            return;
        if (
            reactionType == ReactionType.ChainReaction
            || reactionType == ReactionType.BreakOnLastLink && _links.Count == 0
        )
            Feature.BreakObstacle();
    }

    protected override void Destroyed()
    {
        if (GridFeature.IsTornDown)
            return;
        foreach (IStructuralLink link in _links.ToArray())
            link.OnLinkedObjectDestroyed(this);
    }
}

public enum ReactionType
{
    /// <summary>Breaks as soon as one neighbour does.</summary>
    ChainReaction = 0,

    /// <summary>Breaks when the last neighbour has.</summary>
    BreakOnLastLink = 1,
    None = 2,
}
