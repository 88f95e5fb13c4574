namespace Engine;

/// <summary>One copy of a template that remembers its parts, so that a pool can use it again.</summary>
public sealed class TemplateCopy
{
    internal TemplateCopy(TemplatePlan plan, SceneObject[] objects, Component[] components)
    {
        Plan = plan;
        Objects = objects;
        Components = components;
    }

    /// <summary>The outermost one.</summary>
    public SceneObject Object => Objects[0];

    internal TemplatePlan Plan { get; }
    internal SceneObject[] Objects { get; }
    internal Component[] Components { get; }

    /// <summary>
    /// Sets all places, switches and fields back to what the file says. Whatever else has changed, the components clear
    /// themselves.
    /// </summary>
    public void Restore() => Plan.Restore(this);
}
