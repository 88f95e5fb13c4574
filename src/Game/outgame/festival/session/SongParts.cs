using Engine;

/// <summary>Checks before a song begins that the settings name everything it needs.</summary>
static class SongParts
{
    /// <returns>The looks of the foes, the plain one first.</returns>
    /// <exception cref="InvalidOperationException">Something is missing.</exception>
    public static MoonCollectEnemyVisual[] Require(
        MoonCollectSettings settings,
        MoonCollectDifficulty difficulty,
        bool isSong
    )
    {
        Sprite? hero = settings.playerPrefab!.Get<Sprite>(); // The session can't be made without the template.
        if (
            difficulty.chart is null
            || hero is null
            || settings.enemyPrefab is null
            || settings.enemyIdle == ""
            || settings.enemyJump == ""
            || !Array.TrueForAll(settings.HeroClips, one => MoonCollectEnemyVisual.HasClip(hero, one.Clip))
        )
            throw new InvalidOperationException("달모으기 음악/몬스터/공격 클립 연결을 확인하세요.");
        difficulty.ValidateOrThrow();
        if (isSong && difficulty.level >= MoonCollectDoubleHitPattern.FirstLevel)
        {
            if (settings.skeleton is not { } skeleton)
                throw new InvalidOperationException("달모으기 스켈레톤 리소스를 연결하세요.");
            skeleton.ValidateOrThrow();
        }
        MoonCollectEnemyVisual[] roster = settings.GetEnemyRoster();
        if (settings.attackSound is null)
            throw new InvalidOperationException("달모으기 공격 효과음 연결 누락");
        if (settings.recoveryItem?.itemIcon is null)
            throw new InvalidOperationException("달모으기 회복 아이템과 표시 프리팹 연결을 확인하세요.");
        return roster;
    }
}
