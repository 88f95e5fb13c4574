/// <summary>A hero who decides how his finisher flies.</summary>
public interface IShadowFinisher
{
    /// <summary>The finisher comes back.</summary>
    bool ShouldEnableShadowFinisherBoomerang(AttackData attackData);

    /// <summary>The finisher flies to its mark and no further.</summary>
    bool ShouldEnableShadowFinisherFlyToMark(AttackData attackData);
}
