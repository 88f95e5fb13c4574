/*
 * Lists enemies and bosses as cards and spawns the pressed one in the current room. Load turns the
 * database records into two sorted lists with their names and pictures ready, and Write only
 * filters these by the search text. A press goes to SpawnEnemy, which reports the outcome as a
 * status message.
 */
using Engine;

/// <summary>Calls any enemy or boss into the room.</summary>
public sealed class EnemySummonPage : CheatPage
{
    List<Known> _enemies = [],
        _bosses = [];
    string _search = "";

    public override CheatCategory Category => CheatCategory.EnemySummon;

    /// <summary>
    /// Names are looked up here and kept, so they stay in the language of this load until the next
    /// one.
    /// </summary>
    public override void Load()
    {
        EnemyDatabase all = DataManager.Instance.EnemyDB;
        _enemies = Sort(all.enemies);
        _bosses = Sort(all.bosses);
    }

    public override void Write(CheatPanel panel)
    {
        panel.NeedsRun();
        panel.Note("cheat.enemies.about");
        _search = panel.Search(_search);
        if (_enemies.Count + _bosses.Count == 0)
        {
            panel.Note("cheat.enemies.none");
            return;
        }
        // Two separate calls whose results are combined afterwards: joined by ||, a match among
        // the enemies would keep the bosses from being drawn.
        bool hasEnemy = Write(panel, "cheat.enemies.usual", _enemies),
            hasBoss = Write(panel, "cheat.enemies.bosses", _bosses);
        if (!hasEnemy && !hasBoss)
            panel.Note("cheat.nothing_found");
    }

    /// <summary>Returns false if none of them matches the search.</summary>
    bool Write(CheatPanel panel, string title, List<Known> known)
    {
        bool hasAny = false;
        foreach (Known one in known)
        {
            if (!CheatManager.CheatSearchMatches(_search, one.Name, one.Data.enemyName, one.Kind))
                continue;
            // The title waits for the first match, so a group without matches leaves no empty
            // heading.
            if (!hasAny)
            {
                panel.Title(title);
                panel.Across(2);
                hasAny = true;
            }
            if (panel.Card(one.Face, "cheat.enemy", one.Name, one.Kind))
                SpawnEnemy(one);
        }
        return hasAny;
    }

    static void SpawnEnemy(Known one)
    {
        // The pattern fails for a missing room as well as for one that is no longer alive; then
        // nothing is spawned and no status is set.
        if (GameManager.Instance.CurrentRoom is not { IsAlive: true } room)
            return;
        // False means that no enemy was placed. The count in the message is taken after the
        // attempt, so it includes a newcomer.
        bool isThere = room.SpawnEnemyAtRandom(one.Data.enemyType);
        CheatManager.SetMetaCheatStatus(
            Game.Of<Texts>()
                .Format(isThere ? "cheat.enemy.came" : "cheat.enemy.no_place", one.Name, room.GetAliveEnemyCount())
        );
    }

    static List<Known> Sort(IReadOnlyList<EnemyData> records) =>
        [
            .. records
                .Select(data => new Known(
                    data,
                    Game.Of<Texts>().Of(data.displayName),
                    $"{data.enemyType}",
                    data.prefab.Need<Figure>().picture
                ))
                .OrderBy(one => one.Name, StringComparer.Ordinal),
        ];

    sealed record Known(EnemyData Data, string Name, string Kind, Picture? Face);
}
