using System.Numerics;
using Engine;

/// <summary>A bookmark of the codex. The one of the open page is made of paper and stands a little higher.</summary>
public sealed class CodexTab : Component
{
    const float Seconds = 0.2f,
        Lower = -16;

    public required Button button;
    public required Picture paper,
        leather;
    public required TextStyle on,
        off;
    public required Text word;
    public required Box pin;

    public void Show(bool isOpen, bool animate)
    {
        button.Object.Need<Image>().picture = isOpen ? paper : leather;
        word.style = isOpen ? on : off;
        Box box = Object.Need<Box>();
        Vector2 from = box.Shift,
            to = new(0, isOpen ? 0 : Lower);
        Game.Tweens.Kill(this);
        if (animate)
            Game.Tweens.Run(this, Seconds, part => box.Shift = Vector2.Lerp(from, to, part))
                .With(isOpen ? Ease.OutBack : Ease.OutCubic);
        else
            box.Shift = to;
    }
}
