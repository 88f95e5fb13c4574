namespace Engine;

/// <summary>One copy of a template that remembers its parts, so that a pool can use it again.</summary>
public sealed class TemplateCopy
{
    readonly TemplatePlan _plan;

    internal TemplateCopy(TemplatePlan plan, SceneObject[] objects, Component[] components) => (_plan, Objects, Components) = (plan, objects, components);

    /// <summary>The outermost one.</summary>
    public SceneObject Object => Objects[0];

    internal SceneObject[] Objects { get; }
    internal Component[] Components { get; }

    /// <summary>Gives all places, switches and fields that the file sets their values again. What else changed, its component clears.</summary>
    public void Restore() => _plan.Restore(this);
}
