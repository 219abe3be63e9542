using System.Collections;
using System.Reflection;
using Newtonsoft.Json;

namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU.Field"/> that the game doesn't use.</summary>
internal static class CoreUFieldExtensions
{
    extension(CoreU.Field)
    {
        /// <summary>
        /// Returns the last field of a path of field names. For lists and arrays, the path continues with the element type.
        /// </summary>
        public static FieldInfo? GetFieldViaPath(Type type, string path)
        {
            FieldInfo? field = null;
            var owner = type;
            foreach (var name in path.Split('.'))
            {
                field = owner.GetField(name);
                if (field == null) return null;
                owner = CoreU.ElementType(field.FieldType) ?? field.FieldType;
            }
            return field;
        }

        public static Array GetArrayFromJson(Type elementType, string json) =>
            (Array)JsonConvert.DeserializeObject(json, elementType.MakeArrayType())!;

        public static IList GetListFromJson(Type elementType, string json) =>
            (IList)JsonConvert.DeserializeObject(json, typeof(List<>).MakeGenericType(elementType))!;

        public static string GetJsonFromArray(IEnumerable array) => JsonConvert.SerializeObject(array);
    }
}
