using Engine;

/// <summary>
/// Knows the parts of a template whose look an attack brings with it: its picture first, its shadow second. No template
/// here has one, but those of others may.
/// </summary>
public sealed class AttackBuilder : Component
{
    public Sprite? SpriteRenderer { get; private set; }
    public Animator? Animator { get; private set; }
    public SceneObject? Shadow { get; private set; }

    protected override void Created()
    {
        if (Object.Children.Count > 0)
        {
            SpriteRenderer = Object.Children[0].Get<Sprite>();
            Animator = Object.Children[0].Get<Animator>();
        }
        if (Object.Children.Count > 1)
            Shadow = Object.Children[1];
    }
}
