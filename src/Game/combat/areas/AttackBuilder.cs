using Engine;

/// <summary>
/// Finds the parts of a template to which an attack gives its looks: the picture is the first child, the shadow the
/// second. No template of this game uses it; it is there for others who build on the game.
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
