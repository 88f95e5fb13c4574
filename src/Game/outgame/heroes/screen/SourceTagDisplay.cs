using Engine;

/// <summary>Small pictures of what a skill or a blessing brings with it, such as shots or summoned helpers.</summary>
public sealed class SourceTagDisplay : Component
{
    public required Box summon,
        bullet,
        area,
        status,
        stack;

    public void Show(BlessSourceTag tags)
    {
        summon.Object.IsOn = tags.HasFlag(BlessSourceTag.Summon);
        bullet.Object.IsOn = tags.HasFlag(BlessSourceTag.Bullet);
        area.Object.IsOn = tags.HasFlag(BlessSourceTag.Area);
        status.Object.IsOn = tags.HasFlag(BlessSourceTag.Status);
        stack.Object.IsOn = tags.HasFlag(BlessSourceTag.Stack);
        Object.IsOn = tags != BlessSourceTag.None;
    }
}
