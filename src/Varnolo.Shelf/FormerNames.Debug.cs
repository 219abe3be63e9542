using System.Reflection;
using Stagix;
using Varnolo.Debug.Qa;
using Varnolo.Debug.Values;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
internal static partial class FormerNames
{
    extension(SerializedFieldStorage)
    {
        public static T GetInheritedType<T>(T baseObject) where T : class => SerializedFieldStorage.RestoreDerived(baseObject);
        public static T GetBase<T>(T inherited) where T : class => SerializedFieldStorage.GetReplacedObject(inherited);
        public static T CreateInheritedType<T>(Type? type = null) where T : class => SerializedFieldStorage.Create<T>(type);
        public static FieldInfo GetBaseSerializedFieldStorageField(Type type) => SerializedFieldStorage.FindStorageField(type);
    }
}
