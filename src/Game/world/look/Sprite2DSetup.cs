using Engine;

/// <summary>
/// Lets the light of the room fall on a sprite. It throws no shadow, and nobody can hide behind it. Nothing in this
/// game uses it.
/// </summary>
public sealed class Sprite2DSetup : Component
{
    public Color litColor = Color.White;
    public Color shadowColor = new(0, 0, 0);
    public float transitionSpeed = 5;

    public T EnsureComponent<T>()
        where T : Component, new() => Object.Get<T>() ?? Object.Add<T>();

    protected override void Created()
    {
        SpriteColorByVisibility light = EnsureComponent<SpriteColorByVisibility>();
        light.litColor = litColor;
        light.shadowColor = shadowColor;
        light.transitionSpeed = transitionSpeed;
    }
}
