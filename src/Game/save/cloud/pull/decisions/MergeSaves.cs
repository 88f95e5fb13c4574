/// <summary>The save of another device is merged into the one of this device.</summary>
public sealed class MergeSaves : PullDecision
{
    public override bool Replaces(PulledSave pulled) => true;

    public override PullEnd Carry(PulledSave pulled)
    {
        pulled.PutStrangersAside();
        SaveLoadDataManager save = pulled.Save;
        GameSaveData both = Merge(pulled, save.Checkpoints.ToKeep());
        // On a new device, the player finds the settings that he has chosen elsewhere.
        if (save.LocalOwnerUid == pulled.Uid)
        {
            PreferredLanguage.Keep();
            DeviceMerge.KeepSettings(save.Local, both.local);
        }
        save.Replace(both);
        return pulled.Establish();
    }

    public override GameSaveData JoinForServer(PulledSave pulled, GameSaveData here) => Merge(pulled, here);

    static GameSaveData Merge(PulledSave pulled, GameSaveData here)
    {
        // A copy, so that what was pulled can be merged again: for the server, for example, and later here.
        GameSaveData there = pulled.Save.CloneGameDataSnapshot(pulled.There),
            both = new SaveMerge(here, there).IntoThere(keepsRunEnd: !pulled.IsStrangers);
        pulled.MarkSeen(both);
        return both;
    }
}
