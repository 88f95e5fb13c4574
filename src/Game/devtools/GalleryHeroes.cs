using Engine;

/// <summary>Puts heroes into the rooms of galleries, which belong to no run.</summary>
static class GalleryHeroes
{
    /// <returns>The hero, whom the player plays from now on.</returns>
    public static Player Bring(Template kind, SceneObject parent, Grid cell)
    {
        Player hero = kind.Copy(parent, new(cell.x, cell.y)).Need<Player>();
        GameManager.AllPlayers.Add(hero);
        hero.PlayerInitializeFromRuntime(cell, preserveCombatVitals: false);
        return hero;
    }
}
