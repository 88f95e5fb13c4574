using Engine;

/// <summary>On a word or sign that players may not know: a tap tells what it means.</summary>
public sealed class WordsTap : Component
{
    public required TextRecord title,
        about;
    public Picture? picture;

    protected override void Created() =>
        Object.Need<Button>().Clicked += () =>
            PopupCanvasManager.Instance.OpenItemSubPopup(title.Name, about.Name, picture, Object.Get<Box>());
}
