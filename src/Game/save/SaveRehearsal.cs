using System.Reflection;
using System.Runtime.CompilerServices;
using Engine;
using OutGame.Backend;

/// <summary>
/// Compiles the code that saves, and that tells the server of it, before it is needed. Otherwise the first save would
/// keep the game waiting. A class that is missing here does no other harm.
/// </summary>
public static class SaveRehearsal
{
    public static void Compile()
    {
        foreach (
            Type used in (Type[])
                [
                    typeof(SaveLoadDataManager),
                    typeof(GameSaveWriter),
                    typeof(SaveCopies),
                    typeof(SaveText),
                    typeof(RunCheckpoints),
                    typeof(LiveRun),
                    typeof(RunCurrencies),
                    typeof(BlessSaveDataUtility),
                    typeof(LocalSaveWriter),
                    typeof(DiskWriter),
                    typeof(OutboundQueue),
                    typeof(OutboundFlush),
                    typeof(OutboundCall),
                    typeof(CurrencyMessage),
                    typeof(FirebaseWalletBackendClient),
                    typeof(RewardSettlement),
                    typeof(ToldCounts),
                    typeof(UserCurrencyManager),
                    typeof(CurrencyPurse),
                    typeof(KeyPurse),
                    typeof(SatietyPurse),
                    typeof(UntoldChanges),
                ]
        )
            Compile(used);
        // Searches the whole game for the classes of messages.
        RuntimeHelpers.RunClassConstructor(typeof(Messages).TypeHandle);
    }

    static void Compile(Type type)
    {
        const BindingFlags Own =
            BindingFlags.DeclaredOnly
            | BindingFlags.Instance
            | BindingFlags.Static
            | BindingFlags.Public
            | BindingFlags.NonPublic;
        if (type.ContainsGenericParameters)
            return;
        foreach (MethodInfo method in type.GetMethods(Own))
            if (!method.ContainsGenericParameters)
                RuntimeHelpers.PrepareMethod(method.MethodHandle);
        // Lambdas and code after an await lie in nested types.
        foreach (Type part in type.GetNestedTypes(Own))
            Compile(part);
    }
}
