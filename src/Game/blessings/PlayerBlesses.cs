using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// The blessings that a hero owns, each with one effect at work. The board decides where they lie and how strong that
/// makes them.
/// </summary>
public sealed class PlayerBlesses : Component
{
    // Kept in the order in which they came, even after removals: a curse that draws one must draw the same after a
    // restart.
    readonly OrderedDictionary<string, BlessInstance> _owned = [];
    readonly RunningEffects _effects;

    public PlayerBlesses() => _effects = new(this);

    /// <summary>How many blessings are owned now.</summary>
    public event Action<int>? OnBlessingCountChanged;
    public event Action<Player>? onGetBlessingEvent;

    /// <summary>The hero's blessings by the identifiers of their instances.</summary>
    public IReadOnlyDictionary<string, BlessInstance> MyArtifacts => _owned;

    internal Player Hero => field ??= Object.Need<Player>();

    public bool HasBless(int artifactID) => TryGetBlessInstance(artifactID, out _);

    public bool HasBless(ItemIDType artifactID) => HasBless((int)artifactID);

    /// <summary>The first one of that kind.</summary>
    public bool TryGetBlessInstance(int artifactID, [NotNullWhen(true)] out BlessInstance? found)
    {
        foreach (BlessInstance blessing in _owned.Values)
        {
            if (blessing.BaseData.itemID != artifactID)
                continue;
            found = blessing;
            return true;
        }
        found = null;
        return false;
    }

    public void AddBless(int artifactID)
    {
        if (DataManager.Instance.ItemDB.GetItemByID(artifactID) is Bless record)
            AddBless(new BlessInstance(record, 1));
    }

    /// <summary>Lets the player place the blessing on the board, or refuse it.</summary>
    public void AddBless(BlessInstance instance) =>
        PopupCanvasManager.Instance.blessBingoPopupController.Open(Hero, instance);

    /// <summary>
    /// Adds a blessing to those that the hero owns. Its effect begins with the next change of the board.
    /// </summary>
    public void AddBlessing(BlessInstance instanceToAdd)
    {
        if (!_owned.TryAdd(instanceToAdd.InstanceID, instanceToAdd))
            return;
        OnBlessingCountChanged?.Invoke(_owned.Count);
        onGetBlessingEvent?.Invoke(Hero);
    }

    /// <summary>If the blessing lies on the board, the caller must clear its slot as well.</summary>
    public void RemoveBlessing(string instanceID)
    {
        KarmaRuntimeModifiers.NotifyBlessingRemoved(_owned.GetValueOrDefault(instanceID));
        if (TakeAway(instanceID))
            OnBlessingCountChanged?.Invoke(_owned.Count);
    }

    public void RemoveBlessing(int artifactID)
    {
        if (TryGetBlessInstance(artifactID, out BlessInstance? first))
            RemoveBlessing(first.InstanceID);
    }

    /// <summary>Called by an effect that has used its blessing up.</summary>
    public void RemoveConsumedBlessing(BlessInstance instance)
    {
        if (!TakeAway(instance.InstanceID))
            return;
        BingoManager.Instance.ClearSlotByInstanceId(instance.InstanceID);
        OnBlessingCountChanged?.Invoke(_owned.Count);
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: false);
    }

    /// <summary>Replaces all blessings with those of a loaded run.</summary>
    public void Load(IEnumerable<BlessInstance> blessings)
    {
        _owned.Clear();
        foreach (BlessInstance blessing in blessings)
            _owned[blessing.InstanceID] = blessing;
        Hero.HealthSystem.RestoreSaved(ReapplyAllBuffs);
        OnBlessingCountChanged?.Invoke(_owned.Count);
    }

    public void ApplyReleaseSkillAttackBonuses(AttackData attackData) => _effects.StrengthenSkill(attackData);

    /// <inheritdoc cref="RunningEffects.Refresh"/>
    public void ReapplyAllBuffs() => _effects.Refresh();

    /// <param name="clearDictionary">
    /// False ends only the effects; they begin again with the next change of the board.
    /// </param>
    public void ClearAllArtifacts(bool clearDictionary)
    {
        _effects.EndAll();
        Hero.ConditionHandler.ClearAllBlessOwnedEffects();
        if (!clearDictionary || _owned.Count == 0)
            return;
        _owned.Clear();
        OnBlessingCountChanged?.Invoke(0);
    }

    protected override void Update() => _effects.Update();

    /// <summary>Effects also listen to objects that outlive the hero.</summary>
    protected override void Destroyed() => _effects.EndAll();

    bool TakeAway(string id)
    {
        if (!_owned.Remove(id, out BlessInstance? removed))
            return false;
        // Otherwise the next start of the game would restore the blessing, without a slot on the board.
        SaveLoadDataManager.Instance.Runtime.blessings.RemoveAll(record => record.instanceId == id);
        BlessManager.Instance.Offers.MarkBlessingAsRunExcludedIfApplicable(removed);
        _effects.End(id, removed);
        // Calculated at once, so that life above the lower maximum is lost. At the next change of the board it would be
        // given back.
        Hero.AttributeSystem.ForceRecalculate();
        return true;
    }
}
