using System.Reflection;
using Varnolo.Debug.Values;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
public static partial class FormerNames
{
    extension(SerializedFieldStorage)
    {
        internal static T GetInheritedType<T>(T baseObject) where T : class => SerializedFieldStorage.RestoreDerived(baseObject);
        internal static T GetBase<T>(T inherited) where T : class => SerializedFieldStorage.GetReplacedObject(inherited);
        internal static T CreateInheritedType<T>(Type? type = null) where T : class => SerializedFieldStorage.Create<T>(type);
        internal static FieldInfo GetBaseSerializedFieldStorageField(Type type) => SerializedFieldStorage.FindStorageField(type);
    }
}
