/// <summary>A hero whose finisher flies a way of its own.</summary>
public interface IShadowFinisher
{
    /// <summary>It comes back.</summary>
    bool ShouldEnableShadowFinisherBoomerang(AttackData attackData);

    /// <summary>It flies to its mark and no further.</summary>
    bool ShouldEnableShadowFinisherFlyToMark(AttackData attackData);
}
