using Engine;

/// <summary>Lets the guest book rise from below each time it is shown.</summary>
public sealed class BookRises : Component
{
    const float Seconds = 0.25f,
        Depth = 160;

    protected override void Enabled()
    {
        (Box book, Group group) = (Object.Need<Box>(), Object.Need<Group>());
        Game.Tweens.Run(Object, Seconds, part => (book.Shift, group.alpha) = (new(0, -Depth * (1 - part)), part))
            .With(Ease.OutCubic);
        (book.Shift, group.alpha) = (new(0, -Depth), 0);
    }
}
