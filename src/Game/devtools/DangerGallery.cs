using Engine;

/// <summary>
/// Shows how well a warning is seen: B puts a tall foe on the cell below the hero, and M, C and R warn of the hero's
/// cell, his column and his row. N lays the floor of the next place.
/// </summary>
public sealed class DangerGallery : SparringRoom
{
    public required Template tallFoe;

    /// <summary>How long each warning takes.</summary>
    public float seconds = 0.8f;

    PlaceLook[] _places = [];
    int _shown;

    protected override void Started()
    {
        base.Started();
        _places = [.. Game.Of<Content>().All<PlaceLook>().OrderBy(place => place.stage)];
        On("the next floor", Key.N, LayNext);
        On("a tall foe below", Key.B, () =>
            GalleryFoes.Bring(tallFoe, FromMiddle(0, -1), countsTowardsClear: true)?.SetAIEnabled(false)
        );
        On("warn of his cell", Key.M, () => DangerArea.Show(Hero.ThisGrid, seconds));
        On("warn of his column", Key.C, () => Warn(0, 1));
        On("warn of his row", Key.R, () => Warn(1, 0));
    }

    void LayNext()
    {
        look.place = _places[_shown++ % _places.Length];
        look.Lay(Size, Size);
    }

    void Warn(int right, int up)
    {
        const int Reach = 3;
        if (Hero.ThisGrid is not { } cell)
            return;
        for (int i = -Reach; i <= Reach; i++)
            DangerArea.Show(GridRepository.Instance.GetGridAt(cell.x + i * right, cell.y + i * up), seconds);
    }
}
